// Agreed for every page, also for those that are yet to come: what none uses now stays.
import L from 'leaflet'
import { gather, infoLines, zoomOfTap, type Cluster } from './maps/clusters'
import { pin } from './maps/map'

/** A lift on the map: the label's text, and what the page shows of it after a tap. */
interface LiftMarker {
  position: L.LatLngExpression
  liftbrand: string
  info: string
}

interface Settings {
  gridSize?: number
  /** The closest zoom at which lifts are gathered. */
  maxZoom?: number
  /** Fewer lifts show only where the map is closer than that. */
  minClusterSize?: number
  averageCentre?: boolean
  /** The first style colours counts and labels. */
  styles?: { background: string }[]
  markers?: LiftMarker[]
  /** Binds the page's action to a lift's label. */
  maintManageClickHandler: (info: string, label: L.Marker) => void
}

/** Shows lifts as counts that a tap comes closer to, and each one with its brand where the map is close enough. */
export function clusterLifts(
  map: L.Map | undefined,
  { gridSize = 60, maxZoom = 18, minClusterSize = 1, averageCentre = false, styles = [], markers = [], maintManageClickHandler }: Settings,
) {
  if (!map) return
  const drawn = L.layerGroup().addTo(map)
  const background = styles[0]?.background ?? 'var(--brand)'

  function addLabel({ position, liftbrand, info }: LiftMarker) {
    const element = document.createElement('div')
    element.style.color = background
    element.innerHTML = pin
    const text = document.createElement('span')
    text.textContent = liftbrand
    text.style.background = background
    element.append(text)
    const label = L.marker(position, { icon: L.divIcon({ className: 'lift-label', html: element }) })
    maintManageClickHandler(infoLines(info), label)
    drawn.addLayer(label)
  }

  const addCount = ({ centre, markers: { length } }: Cluster<LiftMarker>) => {
    const element = document.createElement('div')
    element.className = 'lift-count'
    element.style.cssText = `width: 48px; height: 48px; background: ${background}`
    element.textContent = String(length)
    const position = map.unproject(L.point(centre.x, centre.y))
    const count = L.marker(position, { icon: L.divIcon({ className: '', html: element, iconSize: [48, 48] }) })
    drawn.addLayer(count.on('click', () => map.setView(position, zoomOfTap(map.getZoom()))))
  }

  const redraw = () => {
    drawn.clearLayers()
    for (const cluster of gather(markers, ({ position }) => map.project(position), gridSize, averageCentre)) {
      if (map.getZoom() > maxZoom) cluster.markers.forEach(addLabel)
      else if (cluster.markers.length >= minClusterSize) addCount(cluster)
    }
  }

  // A zoom ends with a move, so one event tells of both.
  map.on('moveend', redraw)
  redraw()
}
