export type DateKind = 'day' | 'month' | 'year'

/** How much of a date its kind tells. */
export const dateLengths: Record<DateKind, number> = { day: 10, month: 7, year: 4 }

/** A date of the local calendar as yyyy-MM-dd, yyyy-MM or yyyy. */
export function dateText(date: Date, kind: DateKind = 'day'): string {
  const [year, month, day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()]
  const text = `${String(year).padStart(4, '0')}-${String(month).padStart(2, '0')}-${String(day).padStart(2, '0')}`
  return text.slice(0, dateLengths[kind])
}

/** A date of a server as exact as its field: some add a time of day. Any other text stays. */
export function withoutTime(text: string, kind: DateKind = 'day'): string {
  const [, day] = /^(\d{4}-\d\d-\d\d)[ T]\d\d:\d\d(:\d\d(\.\d+)?)?$/.exec(text) ?? []
  return day?.slice(0, dateLengths[kind]) ?? text
}

/** Today's date; the date of a verification tells the time, too. */
export function getNowFormatDate(withTime = false): string {
  const now = new Date()
  return withTime ? `${dateText(now)} ${now.toTimeString().slice(0, 8)}` : dateText(now)
}

export const aYearAfter = (day: string) => day && `${Number(day.slice(0, 4)) + 1}${day.slice(4, 10)}`

/** The month a year after a day, such as 2027-12. */
export const inAYear = (day = getNowFormatDate()) => aYearAfter(day).slice(0, 7)

const units: Record<string, string> = { year: '年', month: '月', day: '日', hour: '时', minute: '分' }

/** Writes the choices of a date picker with their units. */
export const formatter = (type: string, option: { text?: string | number }) => ({ ...option, text: `${option.text}${units[type]}` })

const hour = 3_600_000

/** The days from today to a yyyy-MM-dd date, by the calendar of UTC+8. */
export const timeCompute = (date: string) => Date.parse(date) / (24 * hour) - Math.floor((Date.now() + 8 * hour) / (24 * hour))

/** How near a date is, as a colour class. */
export function pigment(date: string) {
  const days = timeCompute(date)
  return days < 0 ? 'status-red' : days <= 3 ? 'status-yellow' : 'status-green'
}
