import type { FunctionComponent } from 'preact'

/** Screen name to page. A name without a page shows only the frame; a page may answer to several names. */
export const pages: Record<string, FunctionComponent> = {}
