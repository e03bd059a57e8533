/** A place on earth in degrees, as the device and the map count them. */
export interface Position {
  latitude: number
  longitude: number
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
