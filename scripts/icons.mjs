/**
 * Copies the panel's icons from lucide-static into public, under the names by which pages and configurations know
 * them: `npm run icons` after a line was added here. The package is large, so it is there only meanwhile.
 */
import { execSync } from 'node:child_process'
import { copyFileSync, readFileSync, rmSync, writeFileSync } from 'node:fs'

/**
 * An installation of its own, apart from the panel's node_modules, so that it can be deleted whole
 * at the end.
 */
const folder = '.cache/icons'
const source = `${folder}/node_modules/lucide-static`
// Runs to its end before the next line, as the icons are read from what it installs. The exact
// version makes each run yield the same shapes. If npm fails, this throws and no icon is touched.
execSync(`npm install --no-save --prefix ${folder} lucide-static@1.94.0`, { stdio: 'inherit' })

/**
 * On the left the path below public/img without its ending, on the right the icon's name in the
 * package. Several paths may share one icon: 'frame/lock' and 'fonts/lockBttn' both get "lock". A
 * path in a new folder needs that folder to be there already, since writing a file doesn't create
 * it.
 */
const icons = {
  // The frame
  'frame/arrowDown': 'arrow-down',
  'frame/arrowUp': 'arrow-up',
  'frame/back': 'chevron-left',
  'frame/checked': 'square-check-big',
  'frame/close': 'x',
  'frame/connecting': 'loader',
  'frame/delete': 'trash-2',
  'frame/down': 'chevron-down',
  'frame/edit': 'pencil',
  'frame/favorite': 'star',
  'frame/forward': 'chevron-right',
  'frame/help': 'circle-question-mark',
  'frame/key': 'key-round',
  'frame/lock': 'lock',
  'frame/minus': 'minus',
  'frame/off': 'toggle-left',
  'frame/on': 'toggle-right',
  'frame/plus': 'plus',
  'frame/power': 'power',
  'frame/unchecked': 'square',
  'frame/unlock': 'lock-open',
  'frame/up': 'chevron-up',

  // Audio and video
  'av/advance': 'rotate-cw',
  'av/fastForward': 'fast-forward',
  'av/louder': 'volume-2',
  'av/menu': 'menu',
  'av/mute': 'volume-x',
  'av/numbers': 'grid-3x3',
  'av/pause': 'pause',
  'av/play': 'play',
  'av/quieter': 'volume-1',
  'av/record': 'circle-dot',
  'av/remote': 'gamepad',
  'av/replay': 'rotate-ccw',
  'av/rewind': 'rewind',
  'av/skipBack': 'skip-back',
  'av/skipForward': 'skip-forward',
  'av/stop': 'square',

  // The way to the module
  'connection/cloud': 'cloud',
  'connection/cloudOff': 'cloud-off',
  'connection/ethernet': 'ethernet-port',
  'connection/module': 'router',
  'connection/signal1': 'signal-low',
  'connection/signal2': 'signal-medium',
  'connection/signal3': 'signal-high',
  'connection/wifi': 'wifi',
  'connection/wifi0': 'wifi-zero',
  'connection/wifi1': 'wifi-low',
  'connection/wifi2': 'wifi-high',

  // Diagnostics
  'diagnostics/info': 'info',
  'diagnostics/refresh': 'refresh-cw',

  // Levels of the message center
  'fonts/allClear_ico': 'circle-check',
  'fonts/caution_ico': 'triangle-alert',
  'fonts/warning_ico': 'octagon-alert',

  // By the path of this one the panel knows that the dump valves are locked
  'fonts/lockBttn': 'lock',

  // Systems and screens
  'fonts/help_ico': 'circle-question-mark',
  'fonts/door_ico': 'door-closed-locked',
  'fonts/lifts_ico-01': 'elevator',
  'fonts/seat_ico-01': 'armchair',
  'fonts/shade_ico': 'blinds',
  'fusionRadio/fusionLogo': 'boom-box',
  'vardane/FurnaceRed': 'flame-kindling',
  'vardane/FurnaceWhite': 'flame-kindling',
  'vardane/acPower': 'plug-zap',
  'vardane/actionModes': 'wand-sparkles',
  'vardane/agsIcon': 'zap',
  'vardane/auto': 'repeat',
  'vardane/av_ico': 'tv',
  'vardane/battery': 'battery',
  'vardane/batteryCharging': 'battery-charging',
  'vardane/chassis': 'car',
  'vardane/cool': 'snowflake',
  'vardane/dcPower': 'car-battery',
  'vardane/dehumid': 'droplet-off',
  'vardane/dimLight': 'sun-dim',
  'vardane/dimPower': 'circle-power',
  'vardane/fanWhite': 'fan',
  'vardane/firmware': 'download',
  'vardane/floorHeat': 'thermometer-sun',
  'vardane/generator': 'fuel',
  'vardane/heat': 'flame',
  'vardane/home': 'house',
  'vardane/homePage': 'layout-dashboard',
  'vardane/hvac': 'thermometer',
  'vardane/levelingIcon': 'scale',
  'vardane/lidDown': 'arrow-down-to-line',
  'vardane/lidUp': 'arrow-up-from-line',
  'vardane/light': 'lightbulb',
  'vardane/linked': 'link',
  'vardane/messages': 'bell',
  'vardane/night': 'moon',
  'vardane/phone': 'smartphone',
  'vardane/power': 'power',
  'vardane/radio_ico': 'radio',
  'vardane/rgbGrey': 'palette',
  'vardane/sAndA': 'caravan',
  'vardane/schedule': 'calendar-clock',
  'vardane/sett': 'settings',
  'vardane/shore': 'plug',
  'vardane/solar': 'sun',
  'vardane/tankHeater': 'heater',
  'vardane/tanks': 'droplets',
  'vardane/unlinked': 'unlink',
  'vardane/water': 'droplet',
}

/** Shapes filled in, for what is chosen or has a colour. */
const filled = {
  'av/colorKey': 'circle',
  'frame/favoriteChosen': 'star',
}

/** What a zone can watch or hear, by the words that its devices have for it. */
const activities = {
  tv: 'display_tv',
  antenna: 'tvtuner tvtuner1 tvtuner2',
  'satellite-dish': 'satellite sat1 sat2 sat3 sat4 bunksat',
  satellite: 'inmotion inmosat_1 inmosat_2 inmosat_3 inmosat_4',
  disc: 'bluray bluray1 bluray2 bluray3 bluray4 bluray_living bluray_bedroom',
  'disc-album': 'cd',
  cast: 'appletv appletv1 appletv2 appletv3 appletv4 roku roku1 roku2 roku3 roku4 firetv firetv1 firetv2 firetv3 firetv4',
  'screen-share': 'chromecast',
  radio: 'radio netradio xiteradio',
  bluetooth: 'bluetooth',
  speaker: 'soundbar sonos',
  music: 'musicserver ipoddock',
  'gamepad-2': 'game xbox nvidiashield',
  cctv: 'camera2 securitycam nvr',
  'hard-drive': 'wddvr',
  laptop: 'laptop',
  monitor: 'pc',
  usb: 'computerstick',
  cable: 'auxinput component abswitch salonswitch bedroomswitch',
  plug: 'wallplate wallplateone wallplatetwo wallplatethree wallplatefour',
  tag: `placeholderid_44 placeholderid_65 placeholderid_68 placeholderid_69 placeholderid_70 placeholderid_71
    placeholderid_72 placeholderid_73 placeholderid_74 placeholderid_75 placeholderid_76 placeholderid_77
    placeholderid_78 placeholderid_79 placeholderid_80`,
}

/**
 * Gives the SVG as text, so that it can be altered before it is written. A name that the package
 * doesn't have throws and ends the script: the files written until then stay, and so does the
 * scratch folder.
 */
const shape = name => readFileSync(`${source}/icons/${name}.svg`, 'utf8')

// 'av/play' becomes public/img/av/play.svg. A file that is already there is overwritten, so
// changes made to it by hand are lost with the next run.
for (const [path, name] of Object.entries(icons)) writeFileSync(`public/img/${path}.svg`, shape(name))
// Written after the plain ones, so a path that stood in both tables would end up filled.
// 'frame/favoriteChosen' is the same star as 'frame/favorite', with its inside painted.
for (const [path, name] of Object.entries(filled)) {
  // Replaces the first `fill="none"` alone, as a text pattern does. An icon without one would be
  // written unchanged, with no error.
  writeFileSync(`public/img/${path}.svg`, shape(name).replace('fill="none"', 'fill="currentColor"'))
}
// This table runs the other way round: the icon is the key, and its value lists the words that get
// a copy of it. 'disc-album' gives cd_ico.svg, while 'antenna' gives three equal files, for
// tvtuner, tvtuner1 and tvtuner2.
for (const [name, words] of Object.entries(activities)) {
  // Splits at any run of white space, because the list of `tag` goes over several lines. At single
  // spaces, line breaks and empty words would get into the file names.
  for (const word of words.split(/\s+/)) {
    // A word belongs under one icon only: if it stood under two, the later would overwrite the
    // earlier.
    writeFileSync(`public/av_one/svgs_av/av_activities/${word}_ico.svg`, shape(name))
  }
}

// The licence goes along with the icons, and has to be copied while the package is still there.
copyFileSync(`${source}/LICENSE`, 'public/img/LICENSE')
// Comes last, since everything above reads from this folder. `recursive` is needed because it
// isn't empty.
rmSync(folder, { recursive: true })
