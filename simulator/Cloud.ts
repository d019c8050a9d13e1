import floorPlan from '../app/json/floorPlan.json'
import { avCatalog } from './avCatalog'
import type { Coach } from './coach/Coach'
import type { Module } from './module/Module'
import type { Tell } from './Tell'

/** The servers outside the coach, each under a path of its own: "/simulator/store/files/floorPlan.json". */
export class Cloud {
  /** The documents of the file store, by their paths. */
  readonly documents: Map<string, unknown>

  constructor(
    readonly module: Module,
    { avData, configuration }: Coach,
    readonly tell: Tell,
  ) {
    this.documents = new Map<string, unknown>([
      ['files/floorPlan.json', floorPlan],
      ['files/avConfig.json', avCatalog],
      ['ostrelin/corvelle/v1/config.json', configuration],
      ['ostrelin/corvelle/v1/avdata.json', avData && { avData }],
    ])
  }

  /** What a server answers, or nothing where there is none. */
  answer(address: string, body: string): unknown {
    const [, , server, ...path] = address.split('?')[0].split('/')
    switch (server) {
      case 'store':
        return this.documents.get(path.join('/'))
      case 'status':
        return { connected: this.module.isOnline }
      case 'internet':
        return {}
      case 'mail':
        return this.#send(new URLSearchParams(body))
    }
  }

  #send(mail: URLSearchParams): object {
    const { emailList, subject, ...content } = Object.fromEntries(mail)
    this.tell(`mail to ${emailList}: ${subject}\n${Object.values(content).join('\n')}`)
    return {}
  }
}
