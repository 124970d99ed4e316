import { addLayer } from '@/ui/useLayer'

/** Shows pictures full screen, beginning with the given one. Thumbnails are replaced by the full pictures. */
export async function openPictures(addresses: readonly string[], first = 0): Promise<void> {
  const [{ showImagePreview }] = await Promise.all([
    import('vant/es/image-preview'),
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
