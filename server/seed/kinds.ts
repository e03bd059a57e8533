/** The four kinds of lift that the forms know, and where their form pages lie. */
export interface Kind {
  selfType: '1' | '2' | '3' | '4'
  folder: string
  suffix: string
  /** Codes of the dictionary's lift names. */
  names: string[]
  deviceType: string
  /** Items with their sub-items, and after a bar the measured values with what is measured. */
  items: string
}

const machineRoom = '1_4:1,2,3,4,5 2_1:1,2,3 2_5:1 2_6:2 2_7:2,3,4,5 2_8:2,4,6,7,8,9 2_9:2,3,4 2_10:2 2_11:1 3_4:3,4 3_5:3,4 3_7:1,2 3_10:1 3_11:1 3_12:1,3 3_14:2 3_15:3,4,5 4_1:1,2 4_3:3 4_5:1,2 4_6:2 4_8:1,2 4_9:1 4_10:1 5_1:1 5_2:1 5_3:1,2,3 5_5:1 5_6:1 6_3:1,2 6_4:1 6_5:1 6_6:1 6_7:1 6_8:1 6_9:1,2 6_10:1,2 6_11:1,2 6_12:1,2 8_1:1 8_2:1 8_3:1,2 8_4:2 8_5:1 8_6:1 8_7:1,2,3 8_9:1 8_10:1 8_11:1 8_12:1 8_13:1'
const measured = '|2_1_1_1=1.2 2_1_1_2=1.5 2_1_1_3=70 2_1_3_1=0.9 2_1_3_2=2.0 2_11_1_1=5.0 2_11_1_2=2.5 3_7_1_1=0.12 3_15_5_1=0.25 5_1_1_1=96 6_3_1_1=4 6_3_1_2=5 6_3_1_3=5 6_3_2_1=28 6_9_1_1=8 6_9_2_1=8 6_12_1_1=7 6_12_1_2=8'

export const kinds = {
  machineRoom: { selfType: '1', folder: 'YYYJF', suffix: '', names: ['1', '2'], deviceType: '1', items: machineRoom + measured },
  machineRoomLess: {
    selfType: '2', folder: 'YYWJF', suffix: 'Wu', names: ['1', '2'], deviceType: '1',
    items: machineRoom
      .replace('2_1:1,2,3', '2_1:1,2').replace('2_7:2,3,4,5', '2_7:2,3,4').replace('2_8:2,4', '2_8:2,4,5')
      .replace('8_1:', '7_1:2,4 7_2:2,3 7_3:2,3,4,5 7_4:2 8_1:') + measured,
  },
  escalator: {
    selfType: '3', folder: 'ZDFT', suffix: 'Zd', names: ['7', '8'], deviceType: '2',
    items: '1_4:1,2,3,4,5 2_2:1 2_3:1 2_5:1 2_6:1 2_7:1 2_9:1 2_10:1 2_14:1,2 2_15:1 3_1:1 3_2:1,2 3_4:1 3_5:1 4_1:1 4_2:1,2,3 4_3:1 4_4:1 4_5:1 4_6:1 4_7:1 5_1:1 6_1:1 6_2:1 6_3:1,2 6_4:1,2 6_5:1,2 6_6:1 6_7:1,2 6_8:1,2 6_9:1 6_10:1 6_11:1,2 6_12:1,2 6_13:1,2 7_1:1,2,3 7_2:1,2,3 8_1:1 8_2:1 9_1:1 10_2:1 10_3:1,2|3_4_1_1=0.5 3_5_1_1=2.4 4_1_1_1=1.0 4_6_1_1=3 4_6_1_2=5 10_2_1_1=0.6 10_3_1_1=0.4',
  },
  dumbwaiter: {
    selfType: '4', folder: 'ZWDT', suffix: 'ZW', names: ['5'], deviceType: '3',
    items: '1_4:1,2,3,4,5 2_1:1,2,3 2_3:2 2_5:2,3,4 2_6:4,6 2_8:2,3 2_9:2 3_3:2,3 3_5:1 3_7:1,3 3_8:1,2 3_9:2 4_3:1 4_4:1,2 4_5:1,2 4_6:1 4_7:2 5_1:1 5_2:1 5_4:1 5_5:1 6_2:1 6_3:1 6_4:1 6_5:1 6_6:1 6_7:1,2,3 6_8:1,2 7_1:2 7_2:1 7_4:1 7_5:1,2 7_6:1 7_7:1|5_1_1_1=96 6_2_1_1=4',
  },
} satisfies Record<string, Kind>

export type KindName = keyof typeof kinds

/** A form page's address as the app receives it: relative to the folder of the page that opens it. */
export const formPage = (regionCode: string, kind: Kind, name: string) =>
  `../reportModel/${regionCode}/${kind.folder}/${name}${kind.suffix}.html`
