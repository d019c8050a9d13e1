/**
 * Copies the panel's icons from lucide-static into public/img, under the names by which pages and configurations know
 * them: `npm run icons` after a line was added here.
 */
import { readFileSync, writeFileSync } from 'node:fs'

const icons = {
  // The frame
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
  'frame/lock': 'lock',
  'frame/minus': 'minus',
  'frame/off': 'toggle-left',
  'frame/on': 'toggle-right',
  'frame/plus': 'plus',
  'frame/unchecked': 'square',
  'frame/unlock': 'lock-open',
  'frame/up': 'chevron-up',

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

  // Systems and screens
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
  'vardane/battery': 'battery-charging',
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
  'vardane/water': 'droplet',
}

/** The same shapes filled in, for what is chosen. */
const filled = {
  'frame/favoriteChosen': 'star',
}

const shape = name => readFileSync(`node_modules/lucide-static/icons/${name}.svg`, 'utf8')

for (const [path, name] of Object.entries(icons)) writeFileSync(`public/img/${path}.svg`, shape(name))
for (const [path, name] of Object.entries(filled)) {
  writeFileSync(`public/img/${path}.svg`, shape(name).replace('fill="none"', 'fill="currentColor"'))
}
