/*
 * Builds a section of fields shared by the region's records: a date, readings and choices, then
 * three signatures. The whole list is wrapped as record only, so a form whose report shows some of
 * them has to change that by code.
 */
import { day, options, recordOnly, text, type DrawingField, type KeptField } from '../engine/form/fields'
import { section } from '../engine/form/sections'

/**
 * A signature takes two fields, the drawing and a kept one for its picture: cooperateMan points to
 * cooperateManImg. `extra` is spread last, so it can lift `required`.
 */
const signed = (code: string, label: string, extra: Partial<DrawingField> = {}): [DrawingField, KeptField] => [
  { kind: 'drawing', code, label, picture: `${code}Img`, required: true, ...extra },
  { kind: 'kept', code: `${code}Img`, label: '' },
]

/** The conditions on site, with the signatures of those who were there. */
export const site = section('entries', '现场安全情况', {
  name: 'site',
  fields: recordOnly(
    day('checkDate', '现场检查日期', { cancelled: '', copiedTo: ['confirmDate'] }),
    text('temperature', '温度(℃)', { length: 20, number: 'signed' }),
    text('humidity', '湿度(%)', { length: 20, number: true }),
    text('voltage', '电压(V)', { length: 20, number: true }),
    options('weather', '天气', [[1, '晴'], [2, '阴'], [3, '雨'], [4, '雪']], { stays: true }),
    options('confirmResult', '现场安全确认', [[1, '符合检验条件'], [0, '不符合检验条件']], { stays: true }),
    ...signed('cooperateMan', '配合人员签名'),
    ...signed('checkMan', '检查人员签名', { signer: 'inspector' }),
    day('confirmDate', '确认日期', { cancelled: '' }),
    // Whoever confirms may do so after the inspector has sent the record.
    ...signed('confirmMan', '确认人员签名', { signer: 'verifier', required: false }),
  ),
})
