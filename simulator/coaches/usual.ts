import type { CoachFile } from '../coach/CoachFile'

/** The coach of app/json/config.json as it is. */
export default {} satisfies CoachFile
