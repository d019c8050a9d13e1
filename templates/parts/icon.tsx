/**
 * An icon in the colour of the text around it: `<Icon path={`img/${backendSvc.icons.lights}`} />`.
 *
 * One that tells what no text beside it does has a name. Only its shape counts; a picture with colours of its own is a plain `<img>`.
 */
export function Icon({ path, name = '' }: { path: string; name?: string }) {
  return <img class="icon" src={path} alt={name} style={{ WebkitMaskImage: `url(${JSON.stringify(path)})` }} />
}
