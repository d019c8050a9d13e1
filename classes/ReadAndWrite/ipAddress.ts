/** Whether a value from outside is an address such as "192.168.1.10". */
export function isIpAddress(value: unknown): value is string {
  return (
    typeof value === 'string' && /^\d{1,3}(\.\d{1,3}){3}$/.test(value) && value.split('.').every(n => Number(n) < 256)
  )
}
