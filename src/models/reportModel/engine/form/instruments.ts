import { optionText, type Read } from './fields'
import type { RecordForm } from './form'
import { sectionOf } from './sections'

/** The instruments that were used, as a sentence; a form that doesn't list them names its toolbox. */
export function instrumentSentence(form: RecordForm, read: Read): string {
  const toolbox = form.byCode.get('GJX')
  if (!sectionOf(form, 'instruments') && toolbox?.kind === 'options') {
    const box = optionText(toolbox, read('GJX'))
    return box && `${toolbox.label}${box}。`
  }
  const used = (sectionOf(form, 'instruments')?.rows ?? []).filter((row) => row.fields.some((field) => field.kind === 'mark' && read(field.code) === '1'))
  const names = used.map((row) => row.name || read(row.fields[0]!.code))
  return `${names.filter(Boolean).join('、')}。`
}
