/**
 * Fetches a data file by name and parses it as JSON. A name found in app/json gets the address
 * that the build gave it. Any other is taken as a path relative to the page.
 */
const addresses = import.meta.glob<string>('../app/json/*.json', { query: '?url', import: 'default', eager: true })

export async function dataFile(name: string): Promise<unknown> {
  // What lies in public/ keeps its name.
  const address = addresses[`../app/json/${name}`] ?? name.split('/').map(encodeURIComponent).join('/')
  const answer = await fetch(address)
  // Without this the page of a 404 would go to the JSON parser.
  if (!answer.ok) throw new Error(`No data file ${name}`)
  return answer.json()
}
