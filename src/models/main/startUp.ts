import { postAjax } from '@/common/postAjax'
import { session } from '@/common/session'
import { toast } from '@/host/dialogs'
import { appStorage, pageStorage } from '@/host/storage'
import { textOf } from '@/host/windows'

/** Fetches the number of the agency's approval certificate, which every report shows. */
export async function getCheckCode() {
  const answer = await postAjax<{ checkCode?: string }>('/hqlx/vrmo/VqTestReportTemplate/queryCmaAndCheckCode', {
    unitId: pageStorage.get('unitIdwq'),
  })
  if (answer.ok) pageStorage.set('checkCode', textOf(answer.data?.checkCode))
  else if (answer.why === 'failed') toast(answer.message)
}

const unitKeys = ['unitNameVq', 'unitAddrVq', 'unitZipVq', 'unitTelVq'] as const

/** Takes the agency's name and address from the staff record, where they are newer than in the login's answer. */
export async function refreshUnit() {
  const answer = await postAjax<Record<string, unknown>>('/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffInfo', {
    staffId: session('staffIdVq'),
  })
  if (!answer.ok) return
  const values = unitKeys.map((key) => answer.data?.[key.replace(/Vq$/, '')])
  if (values.some((value) => value === undefined || value === null)) return
  unitKeys.forEach((key, index) => {
    appStorage.set(key, String(values[index]))
    pageStorage.set(key, String(values[index]))
  })
}
