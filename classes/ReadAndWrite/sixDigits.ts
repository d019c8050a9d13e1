/** A PIN as the module keeps it: the last six digits, with zeros in front of a shorter one. */
export const sixDigits = (pin: string): string => pin.slice(-6).padStart(6, '0')
