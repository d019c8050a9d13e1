export { coaches } from './coach/CoachFile'
export { openConsole } from './console'
export { startSimulator } from './index'
