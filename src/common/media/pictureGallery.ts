import { createApp } from 'vue'
import PictureViewer from './PictureViewer.vue'

/** Shows pictures in full screen, beginning with the one at the index `first`. */
export function openPictures(addresses: readonly string[], first = 0): void {
  // Thumbnails are replaced by the full pictures.
  const pictures = addresses.map((address) => address.replace('&thumb=128x128', ''))
  const viewer = createApp(PictureViewer, { pictures, first, onClosed: () => viewer.unmount() })
  viewer.mount(document.createElement('div'))
}
