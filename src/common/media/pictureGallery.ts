import { createApp } from 'vue'

/** Shows pictures full screen, beginning with the given one. Thumbnails are replaced by the full pictures. */
export async function openPictures(addresses: readonly string[], first = 0): Promise<void> {
  const { default: PictureViewer } = await import('./PictureViewer.vue')
  const pictures = addresses.map((address) => address.replace('&thumb=128x128', ''))
  const viewer = createApp(PictureViewer, { pictures, first, onClosed: () => viewer.unmount() })
  viewer.mount(document.createElement('div'))
}
