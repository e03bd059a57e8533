import { h, type Component } from 'vue'
import type { Page } from '@/host/windows'
import type { RecordForm } from './engine/form/form'

/** A region's forms by the folder of their lift kind. */
export type RegionForms = Record<'YYYJF' | 'YYWJF', RecordForm>

/** Loaded when one of the region's pages is opened. */
const regions: Record<string, () => Promise<RegionForms>> = {
  140000: async () => (await import('./140000')).default,
  320000: async () => (await import('./320000')).default,
  510000: async () => (await import('./510000')).default,
  510400: async () => (await import('./510000')).city510400,
  513400: async () => (await import('./510000')).default,
  650000: async () => (await import('./650000')).default,
}

const views: Record<string, () => Promise<{ default: Component }>> = {
  record: () => import('./engine/page/RecordPage.vue'),
  recordView: () => import('./engine/paper/RecordView.vue'),
  reportView: () => import('./engine/paper/ReportView.vue'),
  selfCheckView: () => import('./engine/paper/SelfCheckView.vue'),
}

/** How each page of a region's folders shows the form of its lift kind. */
const names: Record<string, keyof typeof views> = {
  'YYYJF/liftRecordDJ': 'record',
  'YYYJF/liftRecordDJDetail': 'recordView',
  'YYYJF/liftReportDJDetail': 'reportView',
  'YYYJF/liftReportZJDetail': 'selfCheckView',
  'YYWJF/liftRecordDJWu': 'record',
  'YYWJF/liftRecordDJWuDetail': 'recordView',
  'YYWJF/liftReportDJWuDetail': 'reportView',
  'YYWJF/liftReportZJWuDetail': 'selfCheckView',
}

/** The form page at an address such as models/reportModel/140000/YYYJF/liftRecordDJ. */
export function findFormPage(address: string): Page | undefined {
  const [, region = '', folder = '', name = ''] = /^models\/reportModel\/(\d+)\/(\w+)\/(\w+)$/.exec(address) ?? []
  const view = views[names[`${folder}/${name}`] ?? '']
  const own = regions[region]
  if (!view || !own) return undefined
  return {
    async load() {
      const [page, forms] = await Promise.all([view(), own()])
      return { default: () => h(page.default, { form: forms[folder as keyof RegionForms] }) }
    },
  }
}
