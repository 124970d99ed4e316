import { dataUrlToFile } from '@/util/dataUrl'

/** Creates the form data for the recognition service: a picture, and fields such as its batch. */
export function pictureForm(picture: string, fields: Readonly<Record<string, string>> = {}): FormData {
  const form = new FormData()
  form.append('file', dataUrlToFile(picture, 'image.jpg', 'image/jpg'))
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  return form
}
