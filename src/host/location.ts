import { jsonObject } from './http'

/** A place on earth in degrees, as the device and the map count them. */
export interface Position {
  latitude: number
  longitude: number
}

/** The parts of a position's address; what the map service doesn't know is missing. */
export interface Place {
  province?: string
  district?: string
  street?: string
  streetNum?: string
  poiName?: string
}

/** Why there is no position: 1 not allowed, 2 not available, 3 too late. */
export interface LocationError {
  code: number
  message: string
}

/** Asks the device once; rejects with a LocationError. */
export function currentPosition(): Promise<Position> {
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) return reject({ code: 2, message: 'This device has no geolocation' } satisfies LocationError)
    navigator.geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
      reject,
      { enableHighAccuracy: true, timeout: 20_000 },
    )
  })
}

/** What the map service knows of a position; nothing without a key or a network. */
export async function placeAt({ latitude, longitude }: Position, mapKey: string): Promise<Place> {
  if (!mapKey) return {}
  const query = new URLSearchParams({ postStr: JSON.stringify({ lon: longitude, lat: latitude, ver: 1 }), type: 'geocode', tk: mapKey })
  const text = await fetch(`https://api.tianditu.gov.cn/geocoder?${query}`, { signal: AbortSignal.timeout(20_000) })
    .then((response) => response.text())
    .catch(() => '')
  const result = jsonObject(text)?.['result'] as { addressComponent?: Record<string, string> } | undefined
  const { province, county, road, poi } = result?.addressComponent ?? {}
  return { province, district: county, street: road, poiName: poi }
}
