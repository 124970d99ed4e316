import { addLayer } from '@/app/layers'

/** Shows pictures full screen, beginning with one of them; thumbnails of the file service in their full size. */
export async function openPictures(addresses: readonly string[], first = 0): Promise<void> {
  const [{ showImagePreview }] = await Promise.all([
    import('vant/es/image-preview'),
    // The viewer changes the look of a plain popup, which must therefore be there first.
    import('vant/es/popup/style'),
    import('vant/es/image-preview/style'),
  ])
  const viewer = showImagePreview({
    images: addresses.map((address) => address.replace('&thumb=128x128', '')),
    startPosition: first,
    closeable: true,
    overlayStyle: { background: '#000' },
    closeOnPopstate: false,
    onClose: () => remove(),
  })
  const remove = addLayer(() => viewer?.close())
}
