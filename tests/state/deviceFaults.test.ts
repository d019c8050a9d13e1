/*
 * Hands made-up reports straight to the panel's 'diagnosticData' listener and reads what
 * backendSvc.errorList holds afterwards, with codes turned into words and each report replacing
 * the last.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

test('faults that the relay server reports are put into words, and take the place of those before', () => {
  const panel = aPanel()
  const listen = vi.spyOn(panel.SocketSvc, 'on')
  // Read only after the spy is set, because the listener is looked up among the calls recorded
  // since then.
  const { backendSvc } = panel
  const report = listen.mock.calls.find(([event]) => event === 'diagnosticData')?.[1] ?? (() => {})
  const fault = (fmi: number, DSA: number, time: unknown) => ({
    currentData: [1, 2, 0, 1, 77, fmi, 3, DSA, 0, 66, time],
  })
  report({
    productList: { 66: ['', 'Make', 'Model', '123', '1'], 68: ['Make'] },
    errorList: {
      66: { a: fault(20, 66, 0), b: fault(40, 250, 'soon'), c: fault(1, 70, null) },
      70: { a: fault(1, 70, 0) },
    },
  })
  // Address 70 has a fault but no product and is dropped; 68 has a product but no faults and
  // stays.
  const { 66: inverter, ...others } = backendSvc.errorList
  expect([...inverter.ProductInfo]).toEqual(['Make', 'Model', '123', '1'])
  expect(inverter.ProductInfo.SA).toBe('66')
  expect(inverter.ErrorList).toMatchObject({
    a: {
      currentData: { spn: 77, fmi: 'Reserved', occurenceCnt: 3, DSA: 'Inverter', timestamp: '00:00:00  1970-01-01' },
    },
    b: { currentData: { fmi: undefined, DSA: undefined, timestamp: '' } },
    c: { currentData: { timestamp: '' } },
  })
  expect(Object.keys(others)).toEqual(['68'])
  report({})
  expect(backendSvc.errorList).toEqual({})

  panel.SocketSvc.setActiveSocket('remote')
  // A report that arrives while the remote socket is active leaves the local list empty.
  report({ productList: { 68: ['Make'] } })
  panel.SocketSvc.setActiveSocket('local')
  expect(backendSvc.errorList).toEqual({})
})
