import { createApp } from 'vue'
import PictureViewer from './PictureViewer.vue'

/** Shows pictures in full screen, beginning with the one at the index `first`. Addresses of thumbnails are replaced. */
export function openPictures(addresses: readonly string[], first = 0): void {
  const pictures = addresses.map((address) => address.replace('&thumb=128x128', ''))
  const viewer = createApp(PictureViewer, { pictures, first, onClosed: () => viewer.unmount() })
  viewer.mount(document.createElement('div'))
}
