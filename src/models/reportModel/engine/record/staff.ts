import { reactive } from 'vue'
import { postAjax, type Fields } from '@/common/postAjax'
import { serverFile, session } from '@/common/session'
import { textOf } from '@/host/text'
import type { DrawingField, Values } from '../form/fields'
import type { Stored } from './archive'
import type { RecordState } from './recordState'

export interface Person {
  staffId: string
  staffName: string
}

export type Role = 'verifier' | 'auditor' | 'approver'

const titles: Record<Role, string> = { verifier: '选择校核人', auditor: '选择审核人', approver: '选择批准人' }

/** The people who may take the next step of a task: nobody where the server has no list, and undefined while nobody can tell. */
async function staffFor(role: Role, tinfoId: string): Promise<Person[] | undefined> {
  const fields: Record<Role, Fields> = {
    verifier: { tinfoId, unitId: session('unitIdVq'), staffId: session('staffIdVq') },
    auditor: { tinfoId, unitId: session('unitIdVq'), staffId: session('staffIdVq'), checkPermission: 1 },
    approver: { tinfoId, unitId: session('unitIdVq'), approvePermission: 1 },
  }
  const answer = await postAjax<{ staffId: string | number; staffName: string }[]>('/hqlx/mobvrmo/VqMobMaintnStaff/queryVqMobMaintnStaffPermission', fields[role])
  if (!answer.ok && answer.why !== 'refused') return undefined
  const listed = answer.ok && Array.isArray(answer.data) ? answer.data : []
  return listed.map((person) => ({ ...person, staffId: String(person.staffId) }))
}

/** The choice of the person who takes the next step. */
export function useStaffChoice(role: Role, tinfoId: string) {
  const choice = reactive({
    title: titles[role],
    people: [] as Person[],
    /** What stands in place of the names. */
    none: '',
    open: false,

    /** Lists the people, unless they are there: a page opened without a network gets them later. */
    async list() {
      if (choice.people.length) return
      choice.none = '正在加载...'
      const people = await staffFor(role, tinfoId)
      choice.none = people ? '暂无可选人员' : '人员名单没有加载成功'
      if (people) choice.people = people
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
  const [begun] = state.known
  Object.assign(state.values, signature)
  // In its place: a new list tells the page that others have changed the record.
  state.known.splice(0, 1, { ...begun, ...signature }, ...(state.code ? [begun!] : []))
}

/** What a page signs for the record's own people. A verifier confirms the record on his own page alone. */
const signedHere = ({ form, mode }: RecordState) =>
  form.fields.filter((field) => field.kind === 'drawing').filter(({ signer }) => signer === 'inspector' || signer === mode)

/** Where nobody but the record's verifier signs. */
export const confirmations = (state: RecordState) => signedHere(state).filter(({ signer }) => signer === 'verifier')

/**
 * Notes what stands there as another's, unless it comes from this page, or the verifier has sent the record. A server may keep the date
 * of an earlier verifier, but each save tells who has sent it; one that doesn't tell may still say that it was verified.
 */
export function noteOthers(state: RecordState, { staffId, JHRQ, JHRY }: Stored, values: Values) {
  const verifier = textOf(JHRY)
  if ((textOf(staffId) || (textOf(JHRQ) && verifier)) === verifier) return
  for (const { code } of confirmations(state)) if (values[code] !== state.values[code]) state.others.push(values[code]!)
}

/** What somebody has drawn stands, and what another has left until the signer's own takes its place. */
const takesStored = ({ values, others }: RecordState, { code }: DrawingField) => !values[code] || others.includes(values[code])

/** Puts in the stored signatures. */
export const signForStaff = (state: RecordState) => Promise.all(signedHere(state).map((drawing) => signFor(state, drawing)))

async function signFor(state: RecordState, drawing: DrawingField) {
  const { code, picture, signer } = drawing
  const staffId = state[signer!]
  if (!staffId || !takesStored(state, drawing)) return
  const { fileUrl = '', filePath = '' } = await signatureFile(staffId)
  // A record names the file without its folder, which takes six characters.
  const file = filePath.slice(6)
  // He may have signed meanwhile, or a colleague's record may stand there.
  if (file && takesStored(state, drawing) && state[signer!] === staffId) fillIn(state, { [code]: file, [picture]: fileUrl })
}
