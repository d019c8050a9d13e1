/** The pictures so far, kept alive: the app's file server has the browser load anew what nothing holds. */
const pictures = new Map<string, HTMLImageElement>()

/**
 * An icon in the colour of the text around it: `<Icon path={`img/${backendSvc.icons.lights}`} />`.
 *
 * One that tells what no text beside it does has a name. Only its shape counts; a picture with colours of its own is an `<img>`.
 */
export function Icon({ path, name }: { path: string; name?: string }) {
  // Asked for in another way than a mask is, it would be loaded twice.
  if (!pictures.has(path)) pictures.set(path, Object.assign(new Image(), { crossOrigin: 'anonymous', src: path }))
  const shape = { WebkitMaskImage: `url(${JSON.stringify(path)})` }
  return name ? <i class="icon" role="img" aria-label={name} style={shape} /> : <i class="icon" style={shape} />
}
