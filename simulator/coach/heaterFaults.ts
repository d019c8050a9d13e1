/** What is wrong with a heater, in a byte of its status: somebody uses its own control panel, or it has failed. */
export const [BUSY, FAULT] = [1 << 3, 1 << 7]
