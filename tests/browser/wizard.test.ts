/*
 * Chooses a floorplan by hand and follows the result to three places: the coach's identity, the
 * configuration file stored in the module, and the names on the panel.
 */
import { expect, test } from 'vitest'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { Identity } from '../../simulator/coach/Identity'
import { openPairedCoach } from './chromium'

test('an owner says which coach this is, and panel, module and coach go over to it', async () => {
  const { page, tap, simulator } = await openPairedCoach({ customHomePage: 'manualFloorplanSelection' })
  const { cloud, coach, module } = simulator
  // A copy, so that the coach's own configuration keeps its version and names. The changed ones
  // can then come from the cloud document alone.
  const brisal = structuredClone(coach.configuration)
  brisal.version = 'Brisal-010227'
  brisal.circuits.dcDim.circuits[3].name = 'Kitchenette'
  // Has to be there before the choice is confirmed, which is when it is needed.
  cloud.documents.set('talvane/brisal/v1/config.json', brisal)

  await page.getByLabel('Manufacturer Code').fill('385561')
  for (const key of ['Enter', 'Brisal', 'V1', '24FD', 'Confirm', 'YES']) await tap(key)
  await expect.poll(() => [...coach.find(Identity).values.values()]).toEqual([1, 0, 1, 1, 0])
  await expect.poll(() => module.files.stored.get(BleConstants.BULK_FILE_ID_CONFIG)?.version).toBe('Brisal-010227')

  await tap(page.locator('#footerNav .pullTab'))
  await tap(page.locator('.navIcons').getByText('Lights'))
  await page.getByText('Kitchenette').waitFor()
})
