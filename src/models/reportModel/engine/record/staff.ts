import { reactive } from 'vue'
import { postAjax, type Fields } from '@/common/postAjax'
import { serverFile, session } from '@/common/session'
import type { DrawingField, Values } from '../form/fields'
import type { RecordState } from './recordState'

export interface Person {
  staffId: string
  staffName: string
}

export type Role = 'verifier' | 'auditor' | 'approver'

const titles: Record<Role, string> = { verifier: '选择校核人', auditor: '选择审核人', approver: '选择批准人' }

/** The people who may take the next step of a task. Without a list from the server there are none. */
async function staffFor(role: Role, tinfoId: string): Promise<Person[]> {
  const fields: Record<Role, Fields> = {
    verifier: { tinfoId, unitId: session('unitIdVq'), staffId: session('staffIdVq') },
    auditor: { tinfoId, unitId: session('unitIdVq'), staffId: session('staffIdVq'), checkPermission: 1 },
    approver: { tinfoId, unitId: session('unitIdVq'), approvePermission: 1 },
  }
  const answer = await postAjax<{ staffId: string | number; staffName: string }[]>('/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission', fields[role])
  const listed = answer.ok && Array.isArray(answer.data) ? answer.data : []
  return listed.map((person) => ({ ...person, staffId: String(person.staffId) }))
}

/** The choice of the person who takes the next step. */
export function useStaffChoice(role: Role, tinfoId: string) {
  const choice = reactive({
    title: titles[role],
    people: [] as Person[],
    open: false,

    /** Lists the people, unless they are there: a page opened without a network gets them later. */
    async list() {
      if (!choice.people.length) choice.people = await staffFor(role, tinfoId)
    },

    ask() {
      choice.open = true
      void choice.list()
    },

    nameOf: (chosen: string): string | undefined => choice.people.find((person) => person.staffId === chosen)?.staffName,
  })
  return choice
}

const signaturePaths = {
  agency: '/hqlx/vrmo/QlxVrmoMaintnStaff/queryFileUrlByStaffId',
  firm: '/hqlx/vrmo/QlxVrmoMaintnStaff/queryZjFileUrlByStaffId',
}

/** The image of a person's signature; nothing when there is none. */
async function signatureFile(staffId: string, employer: keyof typeof signaturePaths = 'agency'): Promise<{ fileUrl?: string; filePath?: string }> {
  const answer = await postAjax<{ fileUrl?: string } | null>(signaturePaths[employer], { staffId })
  return answer.ok && answer.data?.fileUrl ? answer.data : {}
}

/** The address of a person's signature image, or '' when there is none. */
export async function signatureOf(staffId: string, employer?: keyof typeof signaturePaths): Promise<string> {
  const { fileUrl } = await signatureFile(staffId, employer)
  return fileUrl ? serverFile(fileUrl) : ''
}

/** What a page fills in by itself is nobody's entry: the person begins from it. A server may still hold the record without it. */
function fillIn(state: RecordState, signature: Values) {
  const [begun, ...sent] = state.known
  Object.assign(state.values, signature)
  state.known = [{ ...begun, ...signature }, ...(state.code ? [begun!] : []), ...sent]
}

/**
 * Puts the stored signatures of the record's own people where nobody has signed. A verifier confirms it on his own page alone, and whatever
 * stands there is another's until he has saved it: a server may keep the date of an earlier verifier, but each save tells who has sent it.
 */
export function signForStaff(state: RecordState, sender = '') {
  for (const field of state.form.fields) {
    if (field.kind !== 'drawing' || !field.signer) continue
    if (field.signer === 'verifier') {
      if (state.mode !== 'verifier') continue
      if (sender !== state.verifier && state.values[field.code]) fillIn(state, { [field.code]: '', [field.picture]: '' })
    }
    void signFor(state, field, state[field.signer])
  }
}

async function signFor(state: RecordState, { code, picture, signer }: DrawingField, staffId: string) {
  if (!staffId || state.values[code]) return
  const { fileUrl = '', filePath = '' } = await signatureFile(staffId)
  // A record names the file without its folder, which takes six characters.
  const file = filePath.slice(6)
  // He may have signed meanwhile, or a colleague's record may stand there.
  if (file && !state.values[code] && state[signer!] === staffId) fillIn(state, { [code]: file, [picture]: fileUrl })
}
