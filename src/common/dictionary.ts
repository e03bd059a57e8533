// Agreed for every page, also for those that are yet to come: what none uses now stays.
import { ref } from 'vue'
import { pageStorage } from '@/host/storage'
import { postQuietly } from './postAjax'

export type Code = string | number | null | undefined

interface Entry {
  dCode: string
  dKey: string | number
  dValue: string | null
}

const storageKey = 'dictionaryList'

/** Counts the lists that have arrived, so that pages opened before them draw their texts anew. */
const arrived = ref(0)

let retry: ReturnType<typeof setTimeout> | undefined

/** Fetches the whole dictionary; without an answer the list on the device stays. */
export async function loadDictionary() {
  const answer = await postQuietly<Entry[]>('/hqlx/sys/QlxDictPart/queryQlxDictPart')
  // A page that is loaded anew asks for it too.
  clearTimeout(retry)
  if (answer.ok && Array.isArray(answer.data)) {
    pageStorage.set(storageKey, JSON.stringify(answer.data.map(({ dCode, dKey, dValue }) => ({ dCode, dKey, dValue }))))
    arrived.value++
  } else if (!answer.ok && answer.why === 'failed' && !pageStorage.get(storageKey)) {
    // A new phone has no list to fall back on, and would show no lift's name all day.
    retry = setTimeout(loadDictionary, 15_000)
  }
}

const place = (category: string, code: string | number) => `${category}\n${code}`

function readTexts(list: string): Map<string, string> {
  const texts = new Map<string, string>()
  try {
    for (const { dCode, dKey, dValue } of JSON.parse(list) as Entry[]) {
      const at = place(dCode, dKey)
      if (!texts.has(at)) texts.set(at, dValue ?? '')
    }
  } catch {
    // An unreadable list counts as none.
  }
  return texts
}

let known = { list: '', texts: new Map<string, string>() }

/** Looks a code's text up in its category; '' when the dictionary doesn't hold it. */
const lookup = (category: string) => (code: Code) => {
  void arrived.value
  const list = pageStorage.get(storageKey)
  if (list !== known.list) known = { list, texts: readTexts(list) }
  return known.texts.get(place(category, code ?? '')) ?? ''
}

export const starGrade = lookup('starGrade')
export const brand = lookup('liftBrand')
export const bufferType = lookup('bufferType')
export const clampType = lookup('clampType')
export const compType = lookup('compType')
export const contrlType = lookup('contrlType')
export const doorType = lookup('doorType')
export const dragType = lookup('dragType')
export const isResd = lookup('isResd')
export const taskState = lookup('maintcState')
export const motorType = lookup('motorType')
export const liftName = lookup('liftName')
export const safeWin = lookup('safeWin')
export const suspDevice = lookup('suspDevice')
export const tractorType = lookup('tractorType')
export const tractrpProp = lookup('tractrpProp')
export const liftType = lookup('liftType')
export const maintcCycle = lookup('maintcCycle')
export const unitType = lookup('unitType')
export const urgentState = lookup('urgentState')
export const doorDirect = lookup('doorDirect')
export const weightClamp = lookup('weightClamp')
export const unitGrade = lookup('unitGrade')
export const sex = lookup('sex')
export const grabStateType = lookup('grabState')
export const testPropZJ = lookup('testProp')
export const deviceTypeZJ = lookup('deviceType')
export const constTypeZJ = lookup('constType')
export const tastStateZJ = lookup('tastState')
