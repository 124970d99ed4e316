import { dataUrlFile } from '@/util/dataUrl'

/** A picture as the recognition takes it, with what it belongs to. */
export function pictureForm(picture: string, fields: Readonly<Record<string, string>> = {}): FormData {
  const form = new FormData()
  form.append('file', dataUrlFile(picture, 'image.jpg', 'image/jpg'))
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  return form
}
