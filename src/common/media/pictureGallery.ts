/** Shows pictures full screen, beginning with one of them; thumbnails of the file service in their full size. */
export async function openPictures(addresses: readonly string[], first = 0): Promise<void> {
  const [{ showImagePreview }] = await Promise.all([
    import('vant/es/image-preview'),
    import('vant/es/image-preview/style'),
  ])
  showImagePreview({
    images: addresses.map((address) => address.replace('&thumb=128x128', '')),
    startPosition: first,
    closeable: true,
    overlayStyle: { background: '#000' },
  })
}
