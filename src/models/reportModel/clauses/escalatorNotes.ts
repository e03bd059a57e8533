/*
 * Holds the fixed texts printed around the items of the escalator papers, for the periodic
 * inspection and for supervision.
 */
import type { Notes } from '../engine/form/regulation'
import { reportNotices } from './notices'

const basis = '《电梯监督检验和定期检验规则—自动扶梯与自动人行道》(TSG T7005-2012)'

export const escalatorNotes: Notes = {
  conditions: '设计文件对温度、湿度、电压、环境空气等条件另有专门规定的，检验现场应当符合其规定。',
  items: [
    '注1：标有★的项目，对允许按照GB 16899-1997及更早期标准生产的自动扶梯与自动人行道可以不检验。',
    '注2：对1998年2月1日以前制造的自动扶梯与自动人行道，2.2、6.2、6.4、6.7、7.1、7.2和10.2不作为否决项，按照C类项目计算。',
  ],
  report: reportNotices(basis, '维护保养单位'),
  selfCheckConditions: ['对自动扶梯与自动人行道整机进行检验时，检验现场应放置表明正在进行检验的警示标识，并在出入口设置围栏；'],
}

/**
 * Drops both notes on older escalators and names the installing firm in the notices; the rest is
 * shared.
 */
export const escalatorSupervisionNotes: Notes = { ...escalatorNotes, items: [], report: reportNotices(basis, '施工单位') }
