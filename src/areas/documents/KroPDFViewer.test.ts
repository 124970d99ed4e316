import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent, ref } from 'vue'
import { LoadState } from '@/common/page/loadState'
import type { PlatformName } from '@/platform'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import KroPDFViewer from './KroPDFViewer.vue'

vi.mock('./usePrintJob', () => ({ usePrintJob: () => ({ url: ref('https://print.example.com/1.pdf') }) }))
vi.mock('@/app/routeParams', () => ({ routeParams: () => ({ pageName: '../../HD/1' }) }))
useTestStore()

const phoneBrowser = 'Mozilla/5.0 (Linux; Android 10; K) Chrome/120.0.0.0 Mobile Safari/537.36'
const desktopBrowser = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/120.0.0.0 Safari/537.36'

/** Stub for a document that has been drawn or that can't be drawn. */
const stubPages = (state: LoadState) => defineComponent({ setup: (_, { expose }) => (expose({ state }), () => null) })

async function openViewer(platform: PlatformName, userAgent = phoneBrowser, PdfPages = stubPages(LoadState.finished)) {
  const phone = usePhone({ platform, fetch: async () => new Response('%PDF') })
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  const viewer = mount(KroPDFViewer, { global: { stubs: { PdfPages } } })
  await flushPromises()
  return { phone, viewer }
}

it.each([
  ['Android', phoneBrowser, ['下载', '发送到']],
  ['iOS', phoneBrowser, ['发送到']],
  ['browser', phoneBrowser, ['下载', '打印']],
  ['browser', desktopBrowser, []],
] as const)(
  'shows the available buttons on the platform "%s" with the user agent "%s"',
  async (platform, userAgent, captions) => {
    const { viewer } = await openViewer(platform, userAgent)
    expect(viewer.findAll('button').map((button) => button.text())).toEqual(captions)
    expect(viewer.find('iframe').exists()).toBe(captions.length === 0)
  },
)

it("disables printing if the document can't be drawn", async () => {
  const { viewer } = await openViewer('browser', phoneBrowser, stubPages(LoadState.failed))
  expect(viewer.findAll('button:not([disabled])').map((button) => button.text())).toEqual(['下载'])
})

it("saves a document in the download folder even if its number contains a path or it can't be drawn", async () => {
  const { phone, viewer } = await openViewer('Android', phoneBrowser, stubPages(LoadState.failed))
  await viewer.find('button').trigger('click')
  await flushPromises()
  expect([...phone.state.files.keys()].at(-1)).toMatch(/^externalData\/DownloadFiles\/[^/]*\/?HD1\.pdf$/)
})
