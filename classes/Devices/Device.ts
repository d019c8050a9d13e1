/** One node of the CAN bus, as its identification frames describe it. */
export class Device {}
