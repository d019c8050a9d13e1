/**
 * An icon in the colour of the text around it: `<Icon path={`img/${backendSvc.icons.lights}`} />`.
 *
 * Only its shape counts; a picture with colours of its own is a plain `<img>`.
 */
export function Icon({ path }: { path: string }) {
  return <img class="icon" src={path} alt="" style={{ WebkitMaskImage: `url(${JSON.stringify(path)})` }} />
}
