import { expect, it } from 'vitest'
import { closeTopLayer } from '@/ui/useLayer'
import { openPictures } from './pictureGallery'

it('pictures are turned by the arrow keys, and going back closes them', async () => {
  const place = () => document.querySelector('.van-image-preview__index')?.textContent
  const press = (key: string) => document.dispatchEvent(new KeyboardEvent('keydown', { key }))
  await openPictures(['a', 'b', 'c'], 1)
  await expect.poll(place).toBe('2 / 3')
  press('ArrowRight')
  await expect.poll(place).toBe('3 / 3')
  press('ArrowLeft')
  await expect.poll(place).toBe('2 / 3')
  closeTopLayer()
  await expect.poll(place).toBeUndefined()
})
