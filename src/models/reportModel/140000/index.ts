/*
 * Names the region's two traction forms by the keys they are loaded with.
 */
import type { RegionForms } from '../pages'
import { liftRecordDJWu } from './periodicMachineRoomless'
import { liftRecordDJ } from './periodicTraction'

export default { YYYJF: liftRecordDJ, YYWJF: liftRecordDJWu } satisfies RegionForms
