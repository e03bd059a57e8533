import { postAjax } from '@/common/postAjax'
import { toast } from '@/host/dialogs'
import { appStorage, pageStorage } from '@/host/storage'
import { textOf } from '@/host/text'
import { staffRecord } from '../individual/staffRecord'

/** Fetches the number of the agency's approval certificate, which every report shows. */
export async function getCheckCode() {
  const answer = await postAjax<{ checkCode?: string }>('/hqlx/vrmo/VqTestReportTemplate/queryCmaAndCheckCode', {
    unitId: pageStorage.get('unitIdwq'),
  })
  if (answer.ok) pageStorage.set('checkCode', textOf(answer.data?.checkCode))
  else if (answer.why === 'failed') toast(answer.message)
}

const unitFields = ['unitName', 'unitAddr', 'unitZip', 'unitTel'] as const

/** Takes the agency's name and address from the staff record, where they are newer than in the login's answer. */
export async function refreshUnit() {
  const answer = await staffRecord()
  const unit = unitFields.map((name) => [`${name}Vq`, answer.data?.[name]] as const)
  if (!answer.ok || unit.some(([, value]) => value === undefined || value === null)) return
  for (const storage of [appStorage, pageStorage]) for (const [key, value] of unit) storage.set(key, String(value))
}
