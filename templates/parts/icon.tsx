/** As a mask is asked for: what is asked for in two ways is loaded twice. It has to be set before the source. */
const crossOrigin = 'anonymous'

/** The pictures so far, kept alive: the app's file server has the browser load anew what no element holds. */
const pictures = new Map<string, HTMLImageElement>()

/**
 * An icon in the colour of the text around it: `<Icon path={`img/${backendSvc.icons.lights}`} />`.
 *
 * One that tells what no text beside it does has a name. Only its shape counts; a picture with colours of its own is a plain `<img>`.
 */
export function Icon({ path, name = '' }: { path: string; name?: string }) {
  if (!pictures.has(path)) pictures.set(path, Object.assign(new Image(), { crossOrigin, src: path }))
  const mask = { WebkitMaskImage: `url(${JSON.stringify(path)})` }
  return <img class="icon" crossOrigin={crossOrigin} src={path} alt={name} style={mask} />
}
