export { openConsole } from './console'
export { startSimulator } from './index'
