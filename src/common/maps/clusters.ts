interface Point {
  x: number
  y: number
}

export interface Cluster<Marker> {
  /** Where the cluster stands, in pixels: at its first marker, or at the mean of all. */
  centre: Point
  markers: Marker[]
}

/** Gathers markers that lie within a grid cell around a cluster; each joins the nearest. */
export function gather<Marker>(markers: Marker[], pointOf: (marker: Marker) => Point, gridSize: number, averageCentre: boolean) {
  const clusters: Cluster<Marker>[] = []
  for (const marker of markers) {
    const { x, y } = pointOf(marker)
    const near = clusters
      .filter(({ centre }) => Math.abs(centre.x - x) <= gridSize && Math.abs(centre.y - y) <= gridSize)
      .sort((one, other) => Math.hypot(one.centre.x - x, one.centre.y - y) - Math.hypot(other.centre.x - x, other.centre.y - y))[0]
    if (!near) {
      clusters.push({ centre: { x, y }, markers: [marker] })
      continue
    }
    const count = near.markers.push(marker)
    if (averageCentre) near.centre = { x: near.centre.x + (x - near.centre.x) / count, y: near.centre.y + (y - near.centre.y) / count }
  }
  return clusters
}

/** A tap on a cluster comes close enough to tell streets apart, and never goes away from the lifts. */
export const zoomOfTap = (zoom: number) => Math.max(zoom, 14)

/** The first two commas part lines; later ones belong to the text. */
export const infoLines = (info: string) => info.replace(',', '\n').replace(',', '\n')
