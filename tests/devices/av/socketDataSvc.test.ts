/*
 * Plays messages of the relay server to the AV panel through says and checks the state they leave
 * behind. Gateways are kept twice: ipList holds the addresses to choose from, beginning with the
 * preset ones, and globalCache holds the device found at an address. Pairing flags and the list of
 * networks are kept in RootState.
 */
import { expect, test, vi } from 'vitest'
import { anAvPanel } from './anAvPanel'

const preset = '192.168.124.104'
const gateway = (address: string) => ({ protocol: 'GlobalCache', address, port: 4998, make: 'GlobalCache' })

test('gateways come and go, and the set-up offers those that are there', () => {
  const { av_qv_Svc, says } = anAvPanel()
  const { presetGateways } = av_qv_Svc
  says('device-found', gateway(preset))
  // The preset address is in the list from the start, so finding it fills globalCache without a
  // second entry in ipList.
  expect([av_qv_Svc.ipList, av_qv_Svc.globalCache[preset]]).toEqual([presetGateways, gateway(preset)])
  says('device-found', gateway('10.0.0.9'))
  says('device-lost', gateway(preset))
  const known = [...presetGateways.filter(address => address !== preset), '10.0.0.9']
  expect(av_qv_Svc.ipList).toEqual(known)
  // Kept to compare by identity: a loss without an address, the loss of an unknown gateway or an
  // empty find must not even replace the array.
  const list = av_qv_Svc.ipList
  for (const told of [undefined, {}, gateway('10.0.0.8')]) says('device-lost', told)
  says('device-found', undefined)
  expect(av_qv_Svc.ipList).toBe(list)
})

test('a whole list of devices adds the gateways that are new', () => {
  const { av_qv_Svc, says } = anAvPanel()
  const known = gateway('10.0.0.9')
  says('device-found', known)
  const devices = [
    { ...known, port: 1 },
    { ...gateway('10.0.0.7'), make: 'Other' },
    gateway('10.0.0.8'),
    gateway('__proto__'),
    7,
  ]
  says('devices', [
    { protocol: 'GlobalCache', devices },
    { protocol: 'GlobalCache' },
    { protocol: 'Other', devices },
    null,
  ])
  // Skips the five preset addresses.
  expect(av_qv_Svc.ipList.slice(5)).toEqual(['10.0.0.9', '10.0.0.8', '__proto__'])
  // With a null prototype, '__proto__' is an ordinary key; in a plain object, assigning to it
  // would change the prototype instead.
  expect([av_qv_Svc.globalCache['10.0.0.9'], Object.getPrototypeOf(av_qv_Svc.globalCache)]).toEqual([known, null])
})

test('the relay server is asked at every connection whether the phone must be paired anew', () => {
  const { RootState, SocketSvc, says } = anAvPanel()
  const asked = vi.spyOn(SocketSvc, 'emitUnchanged').mockReturnValue()
  says('connect')
  says('connect')
  const requests = ['pairing-required', 'availableUpdates']
  expect(asked.mock.calls.map(([request]) => request)).toEqual([...requests, ...requests])
  says('authorization required')
  expect([RootState.showPairText, RootState.pairingRequired]).toEqual([true, true])
  says('pairingSuccess')
  expect(RootState.pairingRequired).toBe(false)
  says('networkList', { data: '["Camp"]' })
  // The data is JSON text. What cannot be parsed leaves the former list in place.
  says('networkList', { data: 'broken' })
  expect(RootState.connectionList).toEqual(['Camp'])
})
