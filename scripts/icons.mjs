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
  'frame/down': 'chevron-down',
  'frame/favorite': 'star',
  'frame/forward': 'chevron-right',
  'frame/help': 'circle-question-mark',
  'frame/lock': 'lock',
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
  'vardane/acPower': 'plug-zap',
  'vardane/actionModes': 'wand-sparkles',
  'vardane/agsIcon': 'zap',
  'vardane/av_ico': 'tv',
  'vardane/dcPower': 'car-battery',
  'vardane/dimLight': 'sun-dim',
  'vardane/dimPower': 'circle-power',
  'vardane/fanWhite': 'fan',
  'vardane/home': 'house',
  'vardane/hvac': 'thermometer',
  'vardane/levelingIcon': 'scale',
  'vardane/light': 'lightbulb',
  'vardane/power': 'power',
  'vardane/radio_ico': 'radio',
  'vardane/rgbGrey': 'palette',
  'vardane/sAndA': 'caravan',
  'vardane/sett': 'settings',
  'vardane/tankHeater': 'heater',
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
