/** What a zone can watch or hear, in the order of the activity bar. */
export const iconOrder = `
  display tvtuner tvtuner1 tvtuner2 tuner salonswitch bedroomswitch abswitch sat1 sat2 sat3 sat4 satellite bunksat
  inmotion inmosat_1 inmosat_2 inmosat_3 inmosat_4 bluray bluray1 bluray2 bluray3 bluray4 bluray_living bluray_bedroom
  appletv appletv1 appletv2 appletv3 appletv4 roku roku1 roku2 roku3 roku4 firetv firetv1 firetv2 firetv3 firetv4
  radio bluetooth netradio soundbar chromecast game camera wallplate wallplateone wallplatetwo wallplatethree
  wallplatefour auxinput wddvr component xbox nvidiashield nvr sonos cd xiteradio musicserver laptop pc ipoddock
  securitycam computerstick placeholderid_44 placeholderid_65 placeholderid_68 placeholderid_69 placeholderid_70
  placeholderid_71 placeholderid_72 placeholderid_73 placeholderid_74 placeholderid_75 placeholderid_76
  placeholderid_77 placeholderid_78 placeholderid_79 placeholderid_80
`
  .trim()
  .split(/\s+/)

/** The pictures that have another name than their kind. */
const pictures: Record<string, string> = { display: 'display_tv', camera: 'camera2', tuner: 'tvtuner' }

/** The icon of a kind of device, in any case; "NO" for an unknown one. */
export function activityIcon(kind: string): string {
  const word = kind.toLowerCase()
  return iconOrder.includes(word) ? `av_one/svgs_av/av_activities/${pictures[word] ?? word}_ico.svg` : 'NO'
}
