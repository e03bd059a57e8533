/** The four kinds of lift that the forms know, and where their form pages lie. */
export interface Kind {
  selfType: '1' | '2' | '3' | '4'
  folder: string
  suffix: string
  /** Codes of the dictionary's lift names, the last for goods. */
  names: string[]
  /** 1 traction lift, 2 escalator or moving walk, 3 dumbwaiter. */
  deviceType: '1' | '2' | '3'
}

export const kinds = {
  machineRoom: { selfType: '1', folder: 'YYYJF', suffix: '', names: ['1', '2'], deviceType: '1' },
  machineRoomLess: { selfType: '2', folder: 'YYWJF', suffix: 'Wu', names: ['1', '2'], deviceType: '1' },
  escalator: { selfType: '3', folder: 'ZDFT', suffix: 'Zd', names: ['7'], deviceType: '2' },
  dumbwaiter: { selfType: '4', folder: 'ZWDT', suffix: 'ZW', names: ['5'], deviceType: '3' },
} satisfies Record<string, Kind>

export type KindName = keyof typeof kinds

/**
 * A form page's address as the app receives it: relative to the folder of the page that opens it.
 * An agency's id begins with its region's code.
 */
export const formPage = ({ unitId, kind }: { unitId: string; kind: Kind }, name: string, ending = '') =>
  `../reportModel/${unitId.slice(0, 6)}/${kind.folder}/${name}${kind.suffix}${ending}.html`
