import { createApp } from 'vue'
import PictureViewer from './PictureViewer.vue'

/** Shows pictures full screen, beginning with the given one. Thumbnails are replaced by the full pictures. */
export function openPictures(addresses: readonly string[], first = 0): void {
  const pictures = addresses.map((address) => address.replace('&thumb=128x128', ''))
  const viewer = createApp(PictureViewer, { pictures, first, onClosed: () => viewer.unmount() })
  viewer.mount(document.createElement('div'))
}
