/*
 * Joins the operations of all areas into one table, in which the server looks up a request's path.
 * If two areas named the same path, the later one here would win.
 */
import { dictionary } from './dictionary.ts'
import { lifts } from './lifts.ts'
import { notices } from './notices.ts'
import type { Operations } from './operation.ts'
import { people } from './people.ts'
import { records } from './records.ts'
import { reinspection } from './reinspection.ts'
import { session } from './session.ts'
import { sheets } from './sheets.ts'
import { tasks } from './tasks.ts'
import { workflow } from './workflow.ts'

export const operations: Operations = {
  ...session,
  ...dictionary,
  ...notices,
  ...people,
  ...lifts,
  ...tasks,
  ...records,
  ...workflow,
  ...reinspection,
  ...sheets,
}
