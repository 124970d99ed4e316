import L from 'leaflet'
import './baseLayer.css'
import { REGION_PLACES } from './places'

/** In pixels. The scale is never narrower than half of this, which has room for "500 m" in large type. */
const SCALE_WIDTH = 120

/** Adds a grid that moves with the map, a scale, and the place names for the current zoom. */
export function addBaseLayer(map: L.Map): void {
  map.getContainer().classList.add('kro-local-map')
  new Grid({ tileSize: 128 }).addTo(map)
  L.control.scale({ imperial: false, position: 'bottomleft', maxWidth: SCALE_WIDTH }).addTo(map)

  const names = L.layerGroup().addTo(map)
  const showNames = () => {
    names.clearLayers()
    for (const { name, rank, position } of REGION_PLACES) {
      // The names of cities (rank 6) are hidden again at high zoom levels.
      if (map.getZoom() < rank || (rank === 6 && map.getZoom() > 11)) continue
      const label = L.DomUtil.create('span', `kro-local-map-name kro-local-map-name-${rank}`)
      label.textContent = name
      const icon = L.divIcon({ html: label, className: '', iconSize: [0, 0] })
      L.marker([position[1], position[0]], { icon, interactive: false, keyboard: false, zIndexOffset: -1000 }).addTo(
        names,
      )
    }
  }
  map.on('zoomend', showNames)
  showNames()
}

class Grid extends L.GridLayer {
  protected override createTile(): HTMLElement {
    return L.DomUtil.create('div', 'kro-local-map-tile')
  }
}
