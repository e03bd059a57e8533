import { jsonObject } from './http'
import type { Position } from './location'

// All that is the map service's own stands here. It answers only those who have a key.
const service = 'tianditu.gov.cn'

export const mapCredit = '天地图'

/** The addresses of the map's pictures: the streets, and above them their names. */
export const mapTiles = (mapKey: string) =>
  ['vec_w', 'cva_w'].map((layer) => `https://t{s}.${service}/DataServer?T=${layer}&x={x}&y={y}&l={z}&tk=${encodeURIComponent(mapKey)}`)

/** The parts of a position's address; what the map service doesn't know is missing. */
export interface Place {
  province?: string
  district?: string
  street?: string
  streetNum?: string
  poiName?: string
}

/** What the map service knows of a position; nothing without a key or a network. */
export async function placeAt({ latitude, longitude }: Position, mapKey: string): Promise<Place> {
  if (!mapKey) return {}
  const query = new URLSearchParams({ postStr: JSON.stringify({ lon: longitude, lat: latitude, ver: 1 }), type: 'geocode', tk: mapKey })
  const text = await fetch(`https://api.${service}/geocoder?${query}`, { signal: AbortSignal.timeout(20_000) })
    .then((response) => response.text())
    .catch(() => '')
  const result = jsonObject(text)?.['result'] as { addressComponent?: Record<string, string> } | undefined
  const { province, county, road, poi } = result?.addressComponent ?? {}
  return { province, district: county, street: road, poiName: poi }
}
