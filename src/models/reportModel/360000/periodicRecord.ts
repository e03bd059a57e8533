import { inAYear } from '@/common/dates'
import { secondInspector, type KeptField } from '../engine/form/fields'
import { vary, type RecordForm } from '../engine/form/form'
import { alike, type Source } from '../engine/form/prefill'
import type { Saving } from '../engine/form/saving'
import type { Views } from '../engine/form/views'
import { firmReport } from './firmReport'
import { allResults, regionalRecord, type OwnParts } from './record'

const second: KeptField = { kind: 'kept', code: secondInspector, label: '检验人员' }

const registered: Source['fields'] = { REMARK: { kept: true }, DWNBH: { always: '/' }, ...alike(['GZRQ', 'GZDWMC'], { orElse: '/' }) }

/** The register's 0 is no value. */
export const unlessZero = { codes: (told: string) => (Number(told) === 0 ? '' : told) }

/** The task names the firm that maintains the lift now. */
const task: Source = { takes: ['WBDWMC'], fields: { WBDWMC: { as: 'unitName' } }, onlyTold: true, besides: true }

/** What one kind of lift has that the others don't. */
interface Own extends Pick<OwnParts, 'tools' | 'items' | 'appendices' | 'rules'> {
  draftName: Saving['draftName']
  /** What the register calls or counts otherwise than the form. */
  register: Source['fields']
  /** What the maintenance firm's report says otherwise. */
  firm?: Partial<Views['selfCheck']>
}

/** The region's periodic record of any lift, from that of region 140000. */
export function periodicRecord(base: RecordForm, { draftName, register: differing, firm, ...own }: Own): RecordForm {
  const register: Source = { takes: ['SBDM', 'SYDWMC', 'facts', ...Object.keys(differing)], fields: { ...registered, ...differing } }
  return regionalRecord(vary(base, { change: { XCJYRQ: { preset: inAYear } } }), {
    ...own,
    cover: [second],
    saving: {
      draftName,
      tellsOrigin: true,
      numbered: ['record', 'report'],
      auditAsks: 'conclusion',
      resultsMissing: allResults,
      copies: 'results',
      uncopiedByVerifier: true,
      omitsEmpty: ['JHRQ'],
      omits: { add: ['UNQUALIFIED', 'SBLB'], update: ['UNQUALIFIED'], report: [] },
    },
    prefill: { presets: {}, sources: { register, storedRegister: register, task } },
    selfCheck: { ...firmReport(base, own.items), ...firm },
  })
}
