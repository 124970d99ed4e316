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
    onClose() {
      remove()
      document.removeEventListener('keydown', turn)
    },
  })
  const remove = addLayer(() => viewer?.close())
  function turn({ key }: KeyboardEvent) {
    const preview = (viewer as any)?.$.subTree.component?.proxy
    if (key === 'ArrowRight') preview?.next()
    if (key === 'ArrowLeft') preview?.prev()
  }
  document.addEventListener('keydown', turn)
}
