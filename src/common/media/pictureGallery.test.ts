import { expect, it } from 'vitest'
import { addScreens, navigation } from '@/app/navigation'
import { closeTopLayer } from '@/ui/layers'
import { openPictures } from './pictureGallery'

const pageNumber = () => document.querySelector('.van-image-preview__index')?.textContent

it('switches pictures with the arrow keys, and closes when the user goes back', async () => {
  const press = (key: string) =>
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  openPictures(['a', 'b', 'c'], 1)
  await expect.poll(pageNumber).toBe('2 / 3')
  press('ArrowRight')
  await expect.poll(pageNumber).toBe('3 / 3')
  press('ArrowLeft')
  await expect.poll(pageNumber).toBe('2 / 3')
  closeTopLayer()
  await expect.poll(pageNumber).toBeUndefined()
})

it('closes when the user opens another screen', async () => {
  addScreens({ pwdlogin: { render: () => null } })
  openPictures(['a'])
  await expect.poll(pageNumber).toBe('1 / 1')
  navigation.openRoute('pwdlogin')
  await expect.poll(pageNumber).toBeUndefined()
})
