import type { Page, Pages } from '@/host/windows'
import { taskPages } from '@/models/myTasks/pages'
import { peoplePages } from '@/models/peoplePages'
import { findFormPage } from '@/models/reportModel/pages'
import { reviewPages } from '@/models/reviewPages'
import { shellPages } from '@/models/shellPages'

/** Every page address that the app answers. Each group of pages keeps its own table. */
const pages: Pages = {
  ...shellPages,
  ...taskPages,
  ...reviewPages,
  ...peoplePages,
}

/** Looks a page address up; addresses that the server names may end in ".html". */
export function findPage(address: string): Page | undefined {
  const name = address.replace(/\.html$/, '')
  return Object.hasOwn(pages, name) ? pages[name] : findFormPage(name)
}
