export type Sodium = typeof import('libsodium-wrappers').default

/** The key exchange, ready to be used without waiting. */
export async function loadSodium(): Promise<Sodium> {
  const { default: sodium } = await import('libsodium-wrappers')
  await sodium.ready
  return sodium
}
