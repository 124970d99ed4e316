import { readDataUrl } from '@/util/dataUrl'
import { ignoreTapsAtSamePoint } from '@/ui/accidentalTaps'

/** Lets the user choose a picture file. With `fromCamera`, browsers on phones open the camera instead. */
export async function choosePicture({ fromCamera = false } = {}): Promise<string | undefined> {
  const input = document.createElement('input')
  const file = await new Promise<File | undefined>((resolve) => {
    input.type = 'file'
    input.accept = 'image/*'
    if (fromCamera) input.setAttribute('capture', 'environment')
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    // Safari discards an input that isn't in the document, and with it the chosen picture.
    input.hidden = true
    document.body.append(input)
    // A second tap would open another file dialog behind the first one.
    ignoreTapsAtSamePoint()
    input.click()
  })
  input.remove()
  return file && readDataUrl(file)
}
