import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { useAppStore } from '@/store/modules/app'
import { usePhone } from '@/testing/phone'
import { useTestStore } from '@/testing/testStore'
import { askUser } from '@/ui/alert'
import KroUploadPics from './KroUploadPics.vue'
import { takePhoto } from './PhotoCapture'

vi.mock('./PhotoCapture')
vi.mock('@/ui/alert')
useTestStore()

const photo = 'data:image/jpeg;base64,AAAA'
const video = 'data:video/mp4;base64,AAAA'

beforeEach(() => {
  document.body.replaceChildren()
  vi.mocked(takePhoto).mockReset().mockResolvedValue(photo)
})

/** Mounts the picker on a page that stores the files. */
function pageWith(...initFiles: string[]) {
  const files = reactive(initFiles)
  const listeners = {
    onAddFile: (file: string) => files.push(file),
    onDeleteFile: (index: number) => files.splice(index, 1),
  }
  const page = mount(defineComponent({ render: () => h(KroUploadPics, { initFiles: files, ...listeners }) }), {
    attachTo: document.body,
  })
  const tap = async (selector: string, index = 0) => {
    await page.findAll(selector)[index]?.trigger('click')
    await flushPromises()
  }
  const choose = async (text: string) => {
    const entries = [...document.querySelectorAll<HTMLElement>('[role=dialog] button')]
    entries.find((entry) => entry.textContent?.trim() === text)?.click()
    await flushPromises()
  }
  return { files, tap, choose }
}

it('lets the user choose between photo and video until there is a video, and again after it has been deleted', async () => {
  usePhone()
  const { files, tap, choose } = pageWith(photo, video)
  await tap('.add')
  expect(files).toEqual([photo, video, photo])

  vi.mocked(askUser).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await tap('.clear', 1)
  expect(files).toHaveLength(3)
  await tap('.clear', 1)
  expect(files).toEqual([photo, photo])

  await tap('.add')
  expect(files).toHaveLength(2)
  await choose('拍照')
  expect(files).toHaveLength(3)
})

it('adds no picture and hides the loading overlay if the camera fails', async () => {
  usePhone()
  const { files, tap, choose } = pageWith()
  vi.mocked(takePhoto).mockRejectedValueOnce(new Error('no camera'))
  await tap('.add')
  await choose('拍照')
  expect([files.length, useAppStore().getIsShowLoading]).toEqual([0, false])
})
