import { refuse, type Fields } from './operation.ts'
import { pictureAt } from './pictures.ts'
import type { State } from './state.ts'

const signatures = ['cooperateMan', 'checkMan', 'confirmMan']
const conditions = ['checkDate', 'confirmDate', 'temperature', 'humidity', 'voltage', 'confirmResult', 'weather', ...signatures]

const addressOf = (file?: string) => (file ? `/files/${file}` : '')

/** The signatures of a record must have been uploaded, or be those of staff. */
export function checkSignatures(state: State, fields: Fields) {
  for (const name of signatures) if (fields[name] && !pictureAt(addressOf(fields[name]), state)) refuse('签名文件不存在')
}

/** Region 360000's records are sent with the conditions on site among their fields, and come back with them as the one entry of a list. */
export function withConditions(fields: Fields) {
  if (!('checkDate' in fields)) return fields
  const entries = Object.entries(fields)
  const images = signatures.map((name) => [`${name}Img`, addressOf(fields[name])])
  return {
    ...Object.fromEntries(entries.filter(([name]) => !conditions.includes(name))),
    safetySituations: [Object.fromEntries([...entries.filter(([name]) => conditions.includes(name)), ...images])],
  }
}
