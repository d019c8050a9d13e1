import { expect, test } from 'vitest'
import { openWorkbench } from './chromium'

test('a light is switched and dimmed, and its room as a whole', async () => {
  const { page, tap, press } = await openWorkbench()
  const sent: string[] = []
  page.on('console', message => {
    const [word, output, , level, command] = message.text().toUpperCase().split(' ')
    if (word === 'SENT') sent.push([output, level, command].join(' '))
  })
  await tap(page.locator('.navIcons').getByText('Lights'))

  await tap('Galley')
  await press('Galley', 1200)
  expect(sent.splice(0)).toEqual(['0X03 0XFB 0X05', '0X03 0XC8 0X15', '0X03 0XC8 0X15', '0X03 0XC8 0X04'])

  await tap('Exterior')
  await tap('ON')
  await press('ON', 1200)
  await press('OFF', 1200)
  expect(sent.filter(frame => frame.startsWith('0X11'))).toEqual(['0X11 0XFB 0X00', '0X11 0XC8 0X01', '0X11 0X00 0X06'])
})
