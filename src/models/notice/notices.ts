import type { Fields } from '@/common/postAjax'
import { session } from '@/common/session'
import { openWindow } from '@/host/windows'

export interface Notice {
  receiverId: string
  releaseTitle?: string | null
  releaseDate?: string | null
  staffName?: string | null
  releaseCont?: string | null
}

export const noticeListPath = '/hqlx/jcbm/JcbmQlxUnit/getReleaseList'

/** What every question about notices names: the agency that they were sent to, and its part. */
export const receiver = (): Fields => ({ objectId: session('unitIdVq'), roleId: '03' })

export const openNotice = ({ receiverId }: Notice) => openWindow('models/notice/noticeDetail', { receiverId })
