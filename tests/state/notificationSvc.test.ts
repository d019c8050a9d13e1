import { expect, test } from 'vitest'
import { aPanel } from '../panel'

test('a client of the push service is made for an account that the device keeps, and for no other', async () => {
  const { notificationSvc, platform } = aPanel()
  const account = { accessKeyId: 'KEY', secretAccessKey: 'secret', region: 'north' }
  await platform.credentials.set('pushAccount.dev', JSON.stringify({ ...account, region: '' }))
  await platform.credentials.set('pushAccount.prod', JSON.stringify(account))
  notificationSvc.setupSns()
  expect(notificationSvc.client).toBeUndefined()
  notificationSvc.setupSns('prod')
  expect(notificationSvc.client).toEqual({ ...account, apiVersion: '2010-03-31' })
})
