import { reactive } from 'vue'
import { alertDialog } from '@/host/dialogs'
import { currentPosition, type LocationError } from '@/host/location'
import { placeAt, type Place } from '@/host/mapService'
import { config } from './config'

/** The city is left out: the district names it well enough. */
export const addressText = ({ province = '', district = '', street = '', streetNum = '', poiName = '' }: Place) =>
  province + district + street + streetNum + poiName

const reasons: Record<number, string> = {
  1: 'User denied the request for Geolocation.',
  2: 'Location information is unavailable.',
  3: 'The request to get user location timed out.',
}

/** Where the device is and what that place is called. Asks once; the values arrive when they are known. */
export function useCurrentAddress() {
  const here = reactive({ latitude: undefined as number | undefined, longitude: undefined as number | undefined, address: '', looking: true })

  async function find() {
    try {
      const position = await currentPosition()
      Object.assign(here, position)
      here.address = addressText(await placeAt(position, config.mapKey))
    } catch (error) {
      const { code, message } = error as LocationError
      console.log(`Gelocation Error: code - ${code}; message - ${message}`)
      void alertDialog(reasons[code] ?? 'An unknown error occurred.')
    } finally {
      here.looking = false
    }
  }
  void find()

  return here
}
