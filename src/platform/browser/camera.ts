import { readDataUrl } from '@/util/dataUrl'
import { holdTaps } from '@/ui/holdTaps'

/** Lets the user choose a picture file, or take a new picture where the browser has a camera app at hand. */
export async function choosePicture({ fresh = false } = {}): Promise<string | undefined> {
  const file = await new Promise<File | undefined>((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    if (fresh) input.setAttribute('capture', 'environment')
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    // A hasty second tap would open another one behind it.
    holdTaps()
    input.click()
  })
  return file && readDataUrl(file)
}
