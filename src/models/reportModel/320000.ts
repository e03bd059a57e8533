import { allInUse } from './140000/blocks'
import { vary, type RecordForm } from './engine/form/form'
import { confirmable, item } from './engine/form/items'
import { alike } from './engine/form/prefill'
import { codesIn, sectionOf } from './engine/form/sections'
import type { Region } from './pages'

/** Of the periodic inspections, nobody chooses the year of a number, and papers show none. */
const periodic = (form: RecordForm) =>
  vary(form, { saving: { stampsOnlyWhenEmpty: true, numbered: [] }, views: { record: { code: '', verifiedOn: '校核时间:' }, report: { code: '' } } })

const traction = (form: RecordForm) =>
  vary(periodic(form), {
    drop: ['P3_7_2', 'P5_1_1_1', 'P6_3_1_1', 'P6_3_2_1', 'P6_9_2_1', 'P6_12_2', 'P6_12_1_1', 'P6_12_1_2'],
    change: {
      P3_7_1_1: { recordOnly: true, reported: false },
      P6_9_1_1: { label: '最小值', unit: 'mm' },
      // Both gaps to the sills have one result.
      F2: { rows: sectionOf(form, 'landings')!.fields[0].rows.map((row) => (row.about === 'P6_12_2' ? { ...row, about: 'P6_12_1' } : row)) },
    },
    saving: {
      omits: { add: ['REPORTCODE', 'UNQUALIFIED'], update: [...form.saving.omits.update, 'staffId', 'CHECKER', 'UNQUALIFIED'], report: ['REPORTCODE'] },
    },
    // What the firm found stands until the inspector changes it.
    prefill: {
      presets: {},
      sources: { selfCheck: alike(['REMARK', ...codesIn(form, 'currents')], {}), storedSelfCheck: alike(['REMARK', 'P6_9_1_1', 'P6_9_2_1'], {}) },
    },
    views: { record: { verifiedOn: '校核日期:' }, selfCheck: { cover: [] } },
  })

/** The register fills the record. */
const supervision = (form: RecordForm) =>
  vary(form, {
    saving: { stampsOnlyWhenEmpty: true },
    prefill: { asks: ['register'] },
    views: { record: { verifiedOn: '校核日期:' } },
  })

const dumbwaiter = (form: RecordForm) =>
  vary(periodic(form), {
    views: { record: { undated: true } },
    saving: { omits: { add: [...form.saving.omits.add, 'REPORTCODE'], update: [...form.saving.omits.update, 'staffId', 'CHECKER'] } },
  })

/** Only what every inspection measures is noted here, and for the record alone. */
function escalator(form: RecordForm) {
  const measured = form.items.flatMap((item) => item.fields).filter((field) => field.kind === 'text')
  const filtered = form.fields.filter((field) => field.kind === 'text' && field.twoDecimals).map((field) => field.code)
  return vary(periodic(form), {
    drop: measured.map((field) => field.code).filter((code) => code in form.prefill.presets),
    change: {
      ...allInUse,
      ...Object.fromEntries(measured.map(({ code, label, recordedAround }) => [
        code,
        // The record's view leaves no blank before the value of a gap, nor behind it.
        { recordOnly: true, reported: false, recordedAround: recordedAround && [label, 'mm'], blank: undefined },
      ])),
      // Numbers are taken as they are typed.
      ...Object.fromEntries(filtered.map((code) => [code, { number: true, twoDecimals: false }])),
    },
    sections: [{ ...sectionOf(form, 'basis')!, recorded: undefined }],
    saving: { omits: { add: ['UNQUALIFIED', 'REPORTCODE'], update: ['UNQUALIFIED', 'staffId', 'CHECKER'], report: ['REPORTCODE'] } },
    prefill: { presets: {}, sources: { selfCheck: { REMARK: {} }, storedSelfCheck: { REMARK: {} } } },
    views: { selfCheck: { cover: [] } },
  })
}

export default {
  DJ: (form) =>
    vary(traction(form), {
      saving: { staysAfterSubmission: true },
      views: { selfCheck: { identity: form.views.selfCheck.identity.filter((entry) => entry !== 'SYDJZBH') } },
    }),
  DJWu: (form) => vary(traction(form), { change: { P6_9_1_1: { blank: '最小值  _ mm' } } }),
  DJZd: escalator,
  // A new record comes with the code that the server has yet to give.
  JJ: (form) => vary(supervision(form), { saving: { omits: { add: ['UNQUALIFIED'] } }, views: { report: { onlyKnown: true } } }),
  // Without a machine room, the landings are noted and judge nothing.
  JJWu(form) {
    const { judges, noted } = sectionOf(form, 'landings')!.fields[0]
    return vary(supervision(form), { change: { ...allInUse, F2: { judges: {}, noted: { ...judges, ...noted } } } })
  },
  JJZd: (form) =>
    vary(supervision(form), {
      items: [item('9.2', 'B', [confirmable(1)], 'C')],
      saving: { savingSubmits: false },
      views: { record: { verifiedOn: '校核时间:', undated: true } },
    }),
  DJZW: dumbwaiter,
  // The register may lack the lift, and no server may answer.
  JJZW: (form) => vary(supervision(form), { change: { SBPZ: { preset: '杂物电梯' } } }),
} satisfies Region
