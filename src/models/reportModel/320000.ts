import { liftRecordDJWu } from './140000/periodicMachineRoomless'
import { liftRecordDJ } from './140000/periodicTraction'
import { vary, type RecordForm } from './engine/form/form'
import type { RegionForms } from './pages'

const region = (form: RecordForm) =>
  vary(form, {
    stampsOnlyWhenEmpty: true,
    drop: ['P3_7_2', 'P5_1_1_1', 'P6_3_1_1', 'P6_3_2_1', 'P6_9_2_1', 'P6_12_2', 'P6_12_1_1', 'P6_12_1_2'],
    change: {
      P3_7_1_1: { recordOnly: true, reported: false },
      P6_9_1_1: { label: '最小值', unit: 'mm' },
      // Both gaps to the sills have one result.
      F2: { rows: form.landings.rows.map((row) => (row.judges === 'P6_12_2' ? { ...row, judges: 'P6_12_1' } : row)) },
    },
    omits: { add: ['REPORTCODE', 'UNQUALIFIED'], update: ['staffId', 'CHECKER', 'UNQUALIFIED'], report: ['REPORTCODE'] },
    // What the firm found stands until the inspector changes it.
    prefill: { presets: {}, selfCheck: { leaves: [], fixed: {} }, storedSelfCheck: { leaves: [] } },
    views: { record: { code: '', verifiedOn: '校核日期:' }, report: { code: '' }, selfCheck: { cover: [] } },
  })

export default {
  YYYJF: vary(region(liftRecordDJ), {
    staysAfterSubmission: true,
    views: { selfCheck: { identity: liftRecordDJ.views.selfCheck.identity.filter((entry) => entry !== 'SYDJZBH') } },
  }),
  YYWJF: vary(region(liftRecordDJWu), { change: { P6_9_1_1: { blank: '最小值  _ mm' } } }),
} satisfies RegionForms
