import type { IncomingMessage, ServerResponse } from 'node:http'
import config from '../app/json/config.json'
import floorPlan from '../app/json/floorPlan.json'
import type { Tell } from './console'
import type { Module } from './module/Module'

/** The servers outside the coach, each under a path of its own: /simulator/store/files/floorPlan.json. */
export class Cloud {
  /** The documents of the file store, by their paths. */
  readonly documents = new Map<string, unknown>([
    ['files/floorPlan.json', floorPlan],
    ['ostrelin/corvelle/v1/config.json', config],
  ])

  constructor(
    readonly module: Module,
    readonly tell: Tell,
  ) {}

  async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const [, , server, ...path] = (request.url ?? '').split('?')[0].split('/')
    const content = await this.#contentOf(server, path.join('/'), request)
    response.writeHead(content ? 200 : 404, { 'Content-Type': 'application/json' }).end(JSON.stringify(content ?? {}))
  }

  async #contentOf(server: string, path: string, request: IncomingMessage): Promise<unknown> {
    switch (server) {
      case 'store':
        return this.documents.get(path)
      case 'status':
        return { connected: this.module.isOnline }
      case 'internet':
        return {}
      case 'mail':
        return this.#send(request)
    }
  }

  async #send(request: IncomingMessage): Promise<object> {
    const parts: Buffer[] = []
    for await (const part of request) parts.push(part)
    const { emailList, subject, ...content } = Object.fromEntries(new URLSearchParams(Buffer.concat(parts).toString()))
    this.tell(`mail to ${emailList}: ${subject}\n${Object.values(content).join('\n')}`)
    return {}
  }
}
