import { readDataUrl } from '@/util/dataUrl'
import { blockTaps } from '@/ui/blockTaps'

/** Lets the user choose a picture file, or take a new picture where the browser has a camera app at hand. */
export async function choosePicture({ fresh = false } = {}): Promise<string | undefined> {
  const input = document.createElement('input')
  const file = await new Promise<File | undefined>((resolve) => {
    input.type = 'file'
    input.accept = 'image/*'
    if (fresh) input.setAttribute('capture', 'environment')
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    // Safari forgets a field that is not in the page, and with it the picture.
    input.hidden = true
    document.body.append(input)
    // A hasty second tap would open another one behind it.
    blockTaps()
    input.click()
  })
  input.remove()
  return file && readDataUrl(file)
}
