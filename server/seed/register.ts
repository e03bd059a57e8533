import type { Lift } from './lifts.ts'
import { between, pick } from './pick.ts'

/** What a car is built for. */
const size = ({ load, speed, floors }: Lift) => ({
  EDZZL: String(load), EDSD: speed, CZMS1: String(floors), CZMS2: String(floors), CZMS3: String(floors),
})

const traction = (lift: Lift, seed: number) => {
  const goods = lift.liftName === '2'
  return {
    ...size(lift),
    KZFS: goods ? '6' : pick(['1', '2', '3'], seed),
    KMFX: goods ? pick(['3', '4'], seed) : pick(['1', '1', '2'], seed),
    KMFS: '1',
    DDJXH: 'YTW-110',
    XSQXH: 'XS240',
    QDZJXS: '1',
    QDZJXH: lift.kind.selfType === '1' ? 'WYJ250-1.75' : 'WYJ140-1.0',
    XGZZGG: pick(['φ8', 'φ10', 'φ13'], seed),
    XGZZSL: String(between(4, 7, seed)),
    HCQXS: pick(['1', '2', '3'], seed + 1),
    AQQXS: goods ? '3' : '1',
    TDFS: goods ? '5' : '1',
    DZZDYXYCJL: '400',
  }
}

const escalator = ({ liftName, speed }: Lift, seed: number) => ({
  MYSD: speed,
  MYKD: pick(['800', '1000'], seed),
  QXJ: liftName === '8' ? '12' : pick(['30', '35'], seed),
  SSNL: '6000',
  TSGD: pick(['4.5', '5.0', '6.0'], seed),
  SYQCD: pick(['12.5', '14.0'], seed),
  DDJXH: 'YFD132',
  DDJGL: pick(['5.5', '7.5', '11'], seed),
  ZDQXS: '1',
})

/** The registers of regions 510000 and 513400 count a dumbwaiter's push-button control as its periodic form does. */
const ownControlCodes = ['5100', '5134']

const dumbwaiter = (lift: Lift) => ({
  ...size(lift),
  KZFS: ownControlCodes.includes(lift.liftId.slice(0, 4)) ? '1' : '5',
  KMFX: '4',
  KMFS: '2',
  XGZZGG: '1',
  DSXS: '3',
  QDFS: '1',
  MZYL: '/',
  JXCCK: '1000',
  JXCCS: '1000',
  JXCCG: '1200',
  QDZJXH: 'ZW-200',
  XSQXH: '/',
})

/** What the register tells a form about a lift, in codes of its own. */
export function registerData(lift: Lift): Record<string, string> {
  const { site, firm } = lift
  const machine = { 1: traction, 2: escalator, 3: dumbwaiter }[lift.kind.deviceType]
  return {
    LIFTID: lift.liftId,
    SBDM: lift.liftCode,
    SBPZ: lift.liftName,
    PP: lift.maker.slice(0, 2),
    XH: lift.model,
    CPBH: lift.factyCode,
    ZZRQ: lift.made,
    ZZDWMC: lift.maker,
    SYDWMC: site.userName,
    SYDWDZ: site.userAddr,
    SYDWDM: site.userCode,
    SBSYDD: lift.fixAddr,
    SYDJZBH: `梯11${lift.liftCode.slice(4, 6)}${lift.liftCode.slice(-6)}(${lift.made.slice(2, 4)})`,
    AQGLRY: site.linkman,
    YHLXDH: site.userMob,
    DWNBH: lift.liftAlias,
    GZRQ: '',
    GZDWMC: '',
    SGDWMC: firm.unitName,
    SGDWXKZBH: firm.maintnLic,
    WBDWMC: firm.unitName,
    WBDWLXR: firm.linkman,
    WBLXDH: firm.unitTel,
    YJJYDH: '0351-0000110',
    WBHTBH: `WB${lift.liftId}`,
    ...machine(lift, Number(lift.liftId)),
  }
}
