/*
 * Plays socket messages into a panel and checks the record that av_qv_Svc keeps in savedFeedbacks,
 * by protocol and then by address. The helper aReporter gives the panel two ways to speak as a
 * device, one for lines of raw text and one for named values, and a way to read the record back.
 * Time moves only when a test advances it, so what expires is checked at chosen moments. The last
 * tests cover malformed reports, the exchange between panels and the short glow of a key.
 */
import { expect, test, vi } from 'vitest'
import type { Feedback } from '../../../classes/AV/FeedbackProtocol'
import { anAvPanel } from './anAvPanel'

/**
 * Puts the two display fields first and the popup lines after them, so one array comparison covers
 * every text of the record.
 */
const texts = ({ 0: first, 1: second, popup }: Feedback) =>
  [first, second, ...Object.values(popup)].map(({ text }) => text)

/** What a device of a protocol reports, and what the panel has of it. */
function aReporter(protocol: string, address = '10.0.0.2') {
  const panel = anAvPanel()
  // The record of a protocol may not exist yet, so a lookup before the first report gives
  // undefined instead of throwing.
  const from = (other: string) => panel.av_qv_Svc.savedFeedbacks[protocol]?.[other]
  return Object.assign(panel, {
    from,
    // Raw text travels with a nested device object, while named values (below) lie flat beside
    // protocol and address. The service has to tell the two shapes apart.
    reports: (...feedback: string[]) => panel.says('deviceFeedback', { device: { protocol, address }, feedback }),
    tells: (told: object) => panel.says('deviceFeedback', { protocol, address, ...told }),
    feedback: () => from(address),
  })
}

test.each([
  ['@UPL PLAY\r', 'PLAY', 'Playing'],
  ['@UPL PAUSE', 'PAUSE', 'Paused'],
  ['@UPL SFW1', 'FFW', 'Fast Forward'],
  ['@UPL SRV1', 'FRV', 'Rewind'],
])('the Blu-ray player says %j', (report, playback, text) => {
  const player = aReporter('OppoBluray')
  player.reports(report)
  expect(player.feedback()).toMatchObject({ playback, 0: { display: 'STATUS', text } })
})

test('what a Blu-ray player has said is forgotten unless it says so again', () => {
  const player = aReporter('OppoBluray')
  // Two messages in one string, with nothing but the "@" of the second to part them; both must be
  // read.
  player.reports('@UPL PLAY@UTC 001 004 T 00:12:34')
  expect(texts(player.feedback())).toEqual(['Playing', '00:12:34', '001', '004', '00:12:34'])
  vi.advanceTimersByTime(5000)
  player.reports('@UPL PLAY')
  // Now 8 s after the first report and 3 s after the second: the time was said only once and is
  // gone, while PLAY was renewed and stays.
  vi.advanceTimersByTime(3000)
  expect(player.feedback()).toMatchObject({ playback: 'PLAY', time: '' })
  // At 13 s, 8 s after the last PLAY, the playback value is empty too, but the display texts
  // outlive the values they were made from.
  vi.advanceTimersByTime(5000)
  expect([player.feedback().playback, ...texts(player.feedback())]).toEqual([
    '',
    'Playing',
    '00:12:34',
    '001',
    '004',
    '00:12:34',
  ])
  // At 15 s, 10 s after the last report, the texts are blank as well.
  vi.advanceTimersByTime(2000)
  expect(texts(player.feedback())).toEqual(['', '', '', '', ''])
})

test('the satellite receiver tells its programme bit by bit', () => {
  const receiver = aReporter('DirecTV')
  // Callsign and major make one text, "KXYZ 7", which stands both in display 0 and in the first
  // popup line. What has not been told yet shows as "--".
  receiver.tells({ callsign: 'KXYZ', major: 7 })
  expect(texts(receiver.feedback())).toEqual(['KXYZ 7', '', 'KXYZ 7', '--', '--', '--'])
  receiver.tells({ title: 'News', rating: 'PG', offset: 3 })
  expect(texts(receiver.feedback())).toEqual(['KXYZ 7', 'News', 'KXYZ 7', 'News', 'PG', '--'])
  // The values are emptied after 8 s while the display still reads "News". The offset was told but
  // is not kept in the record at all.
  vi.advanceTimersByTime(8000)
  expect(receiver.feedback()).toMatchObject({ channel: '', title: '', 1: { text: 'News' } })
  expect(receiver.feedback()).not.toHaveProperty('offset')
})

test.each<[message: string, zone: string, item: string, value: unknown]>([
  ['ISCP....!1MVL38\x1a\r\n', '', 'volume', '28.0'],
  ['!1MVL39\x1a', '', 'volume', '28.5'],
  ['!1MVLC8\x1a', '', 'volume', 100],
  ['!1MVL00\x1a', '', 'volume', '0.0'],
  ['!1ZVL14\x1a', 'Zone2', 'volume', '10.0'],
  ['!1SL324\x1a', 'Zone3', 'input', 'FM'],
  ['!1SLI2b\x1a', '', 'input', ''],
  ['!1TUN08750\x1a', '', 'tuner', '87.50'],
  ['!1TUN01010\x1a', '', 'tuner', '1010'],
  ['!1TUN02000\x1a', '', 'tuner', '2000'],
  ['!1NTM01:23/04:56\x1a', '', 'NTM', '01:23'],
  ['!1NTIAbbey Road\x1a\r\n', '', 'NTI', 'Abbey Road'],
])('the receiver says %j', (message, zone, item, value) => {
  // Volumes are hexadecimal half steps: 38 is 56, so "28.0", and 39 is 57, so "28.5". C8 is 200
  // and gives the number 100, not a text, which is why the comparison is a strict toBe. An empty
  // zone means the main one, as the zone is appended to the protocol's name. The nonsense sent
  // first must not keep the real message from being read.
  const receiver = aReporter('IntegraReceiver')
  receiver.reports('nonsense', message)
  expect(receiver.av_qv_Svc.savedFeedbacks[`IntegraReceiver${zone}`]['10.0.0.2'][item]).toBe(value)
})

test('the receiver shows its volume and its station; a volume that it cannot tell, or that lags, changes nothing', () => {
  const receiver = aReporter('IntegraReceiver')
  const { IntegraReceiver } = receiver.av_qv_Svc.protocols
  const shown = () => [receiver.feedback()[0].text, receiver.feedback()[1].display, receiver.feedback()[1].text]
  // Choosing the tuner as input gives the second display the name "FM" at once, with "--" until a
  // station is told.
  receiver.reports('!1MVL00\x1a', '!1SLI24\x1a')
  expect(shown()).toEqual(['0.0', 'FM', '--'])
  receiver.reports('!1MVLN/A\x1a', '!1TUN09810\x1a')
  // While the volume is paused, the report of 20 that follows is dropped, so the old "0.0" stays.
  // "N/A" before it changed nothing either.
  IntegraReceiver.pauseIntegraVolume()
  receiver.reports('!1MVL20\x1a')
  expect(shown()).toEqual(['0.0', 'FM', '98.10'])
  // After 5 s volumes count again: hexadecimal 20 is 32, half of which is "16.0".
  vi.advanceTimersByTime(5000)
  receiver.reports('!1MVL20\x1a', '!1SLI10\x1a')
  expect(shown()).toEqual(['16.0', 'Input', 'BD/DVD'])
})

test('a list of twelve lines is counted as the receiver does, and the next one takes its place', () => {
  const receiver = aReporter('IntegraReceiver')
  const list = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 0, 1].map((number, index) => `!1NLSU${number}-Line ${index + 1}\x1a`)
  const lines = (page: string) =>
    Object.entries(receiver.feedback()[page] as Feedback['popup']).map(([line, { text }]) => [line, text])
  receiver.reports(...list)
  expect(lines('popup').at(-1)).toEqual(['line9', 'Line 10'])
  expect(lines('popupSecondPagePhone')[0]).toEqual(['line5', 'Line 6'])
  expect(lines('popupThirdPagePhone')).toEqual([
    ['line0', 'Line 11'],
    ['line1', 'Line 12'],
  ])
  vi.advanceTimersByTime(100)
  receiver.reports('!1NLSU0-U2\x1a', '!1NLSC0P\x1a')
  expect(lines('popupFirstPagePhone').map(([, text]) => text)).toEqual(['U2', '--', '--', '--', '--'])
  expect(lines('popupThirdPagePhone')).toEqual([
    ['line0', '--'],
    ['line1', '--'],
  ])
})

test.each([
  ['0020', '000C', '01', 'line2', [false, false, true, true]],
  ['0000', '0007', '09', 'line7', [false, true, false, false]],
])('the title of a list says where it is and what is marked', (kind, marked, layer, lineSelected, pages) => {
  // The marked line is hexadecimal and counts through the whole list: 000C is 12, which is line2
  // of the third page, and 0007 is line7, on the second page.
  const receiver = aReporter('IntegraReceiver', '10.100.254.50')
  const title = (of: string, at: string) => `!1NLT${kind}${marked}0000${at}00000000${of}\x1a`
  // The lines come before the titles on purpose: a notice has to replace lines that are already
  // there, while an ordinary title leaves them standing.
  receiver.reports('!1NLSU0-Radio\x1a', '!1NLSU1-Music\x1a', title('Menu', '00'), title('Jazz', layer))
  const { popup, sideMenu, ...rest } = receiver.feedback()
  expect(rest).toMatchObject({ lineSelected, layerData: 'Jazz' })
  expect([
    rest.showPopupFirstPagePhone,
    rest.showPopupSecondPagePhone,
    rest.showPopupThirdPagePhone,
    rest.showSecondPage,
  ]).toEqual(pages)
  const isNotice = kind === '0020'
  expect([popup.line0.text, popup.line1.text]).toEqual(
    isNotice ? ['Press OK for Possible Menu Options', '--'] : ['Radio', 'Music'],
  )
  expect(sideMenu).toMatchObject({ line0: { text: 'Menu' }, line1: { text: isNotice ? 'Jazz' : '' } })
})

test.each([
  [undefined],
  [{ device: { protocol: 'OppoBluray' }, feedback: ['@UPL PLAY'] }],
  [{ device: { protocol: 'IntegraReceiverZone2', address: 1 }, feedback: ['!1ZVL14'] }],
  [{ device: { protocol: 'constructor', address: 1 }, feedback: ['@UPL PLAY'] }],
  [{ protocol: 'OppoBluray', address: 1, feedback: ['@UPL PLAY'] }],
  [{ device: { protocol: 'OppoBluray', address: 1 }, feedback: [7] }],
])('nobody stumbles over the report %j', report => {
  // Each report must leave the record empty and log no error. The protocol "constructor" is there
  // because every plain object inherits that name, so a bare lookup would find something.
  const { av_qv_Svc, says } = anAvPanel()
  says('deviceFeedback', report)
  expect([av_qv_Svc.savedFeedbacks, vi.mocked(console.error).mock.calls]).toEqual([{}, []])
})

test('panels hand each other what receivers have said; only one beside them answers', () => {
  const receiver = aReporter('IntegraReceiver')
  const other = anAvPanel()
  receiver.reports('!1MVL38\x1a')
  receiver.says('requestIntegraFeedback')
  expect(receiver.emitted).toEqual([])
  Object.assign(receiver.bleSocketSvc, { getIP: () => '127.0.0.1' })
  receiver.says('requestIntegraFeedback')
  expect(receiver.SocketSvc.emit).toHaveBeenCalledOnce()
  other.says('integraFeedback', vi.mocked(receiver.SocketSvc.emit).mock.calls[0][1])
  expect(other.av_qv_Svc.savedFeedbacks).toEqual(receiver.av_qv_Svc.savedFeedbacks)
  // A deep copy is needed, since a change made in place would alter both sides of the comparison
  // and go unnoticed.
  const before = structuredClone(other.av_qv_Svc.savedFeedbacks)
  for (const told of [undefined, {}, { data: 'broken' }, { data: 'null' }, { data: '[]' }])
    other.says('integraFeedback', told)
  expect(other.av_qv_Svc.savedFeedbacks).toEqual(before)
  // The data has to be JSON text: parsing makes "__proto__" an ordinary key, where an object
  // literal would set the prototype. Neither that entry nor the one without displays and popup is
  // taken over, and the receiver known before is gone.
  other.says('integraFeedback', { data: '{"IntegraReceiver":{"__proto__":{"0":{},"1":{},"popup":{}},"10.0.0.3":{}}}' })
  // If this address were used as a plain key, the title would be written to the prototype that all
  // objects share; the last line looks for it on a fresh object.
  other.says('deviceFeedback', { protocol: 'DirecTV', address: '__proto__', title: 'x' })
  expect(other.av_qv_Svc.savedFeedbacks.IntegraReceiver).toEqual({})
  expect({}).not.toHaveProperty('title')
})

test('a key for the network player lights up for a moment', () => {
  const { RootState, av_qv_Svc } = anAvPanel()
  av_qv_Svc.avFeedbackButtons('dPadOk')
  // The key is still lit at 99 ms and goes out at 100 ms.
  vi.advanceTimersByTime(99)
  expect(RootState.avFeedbackButtonsActive).toBe('dPadOk')
  vi.advanceTimersByTime(1)
  expect(RootState.avFeedbackButtonsActive).toBe('')
  // The height grows by 35px for each begun 60: 60 still gives one step, 61 gives two. The method
  // is handed over bare, so it has to work without its object.
  expect([0, 60, 61].map(av_qv_Svc.getHeight)).toEqual(['0px', '35px', '70px'])
})
