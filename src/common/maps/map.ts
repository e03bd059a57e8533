import 'leaflet/dist/leaflet.css'
import L from 'leaflet'
import { mapCredit, mapTiles } from '@/host/mapService'
import { config } from '../config'
import './map.css'

/** A map in the element, with the streets and their names where the settings hold the map service's key. */
export function createMap(element: HTMLElement, centre: L.LatLngExpression, zoom: number) {
  const map = L.map(element, { attributionControl: false }).setView(centre, zoom)
  L.control.attribution({ prefix: false }).addTo(map)
  const layers = mapTiles(config.mapKey).map((address) =>
    L.tileLayer(address, { subdomains: '01234567', maxNativeZoom: 18, maxZoom: 20, attribution: mapCredit }),
  )
  if (config.mapKey) layers.forEach((layer) => layer.addTo(map))
  return { map, streets: layers[0]! }
}

/** A pin whose point is the place. Its colour is the text colour of what it stands in. */
export const pin = '<svg viewBox="0 0 24 32" width="30" height="40"><path d="M12 1a11 11 0 0 0-11 11c0 8 11 19 11 19s11-11 11-19A11 11 0 0 0 12 1z" fill="currentColor" stroke="#fff" stroke-width="1.5"/><circle cx="12" cy="12" r="4" fill="#fff"/></svg>'

export const pinIcon = () => L.divIcon({ className: 'map-pin', html: pin, iconSize: [30, 40], iconAnchor: [15, 40], popupAnchor: [0, -38] })
