const addresses = import.meta.glob<string>('../app/json/*.json', { query: '?url', import: 'default', eager: true })

export async function dataFile(name: string): Promise<unknown> {
  const address = addresses[`../app/json/${name}`]
  if (!address) throw new Error(`No data file ${name}`)
  return (await fetch(address)).json()
}
