export interface VisitItem {
  itemId: string
  itemValue: string
  itemRemark: string
  modelValue: string | number | null
  partType: string | number
}

/** The states of a maintenance item, each with its mark. */
export const states: Record<string, { name: string; mark: string }> = {
  1: { name: '正常', mark: '√' },
  2: { name: '需处理', mark: '△' },
  3: { name: '修理后', mark: '○' },
  4: { name: '无此项', mark: '/' },
}

/** The parts of a lift by their code; 0 stands for all of them. */
export const parts = ['全部', '机房', '井道', '轿厢', '底坑']

export const itemsOf = (items: VisitItem[], part: number) => (part ? items.filter(({ partType }) => Number(partType) === part) : items)

/** A tap moves an item through its four states in turn. */
export const nextState = (state: VisitItem['modelValue']) => (Number(state) + 1) % 4 || 4
