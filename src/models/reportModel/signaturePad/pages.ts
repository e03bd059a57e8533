import type { Pages } from '@/host/windows'
import SignaturePad from './SignaturePad.vue'

const answering = (opener: string) => ({ component: SignaturePad, props: { opener } })

/** Region 360000 has the pad beside each of its periodic records too, which it then answers whoever has opened it. */
export const signaturePages: Pages = {
  'models/reportModel/sign': { component: SignaturePad },
  'models/reportModel/360000/YYYJF/sign': answering('liftRecordDJ'),
  'models/reportModel/360000/YYWJF/sign': answering('liftRecordDJWu'),
  'models/reportModel/360000/ZDFT/sign': answering('liftRecordDJZd'),
  'models/reportModel/360000/ZWDT/sign': answering('liftRecordDJZW'),
}
