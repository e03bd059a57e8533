import type { RegionForms } from '../pages'
import { liftRecordDJ } from './periodicTraction'

export default { YYYJF: liftRecordDJ } satisfies RegionForms
