import { dictionary } from './dictionary.ts'
import { notices } from './notices.ts'
import type { Operations } from './operation.ts'
import { session } from './session.ts'

export const operations: Operations = {
  ...session,
  ...dictionary,
  ...notices,
}
