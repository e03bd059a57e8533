/**
 * Holds the inspection agencies and derives their ids, addresses and certificate numbers from a
 * region code. Other modules find an agency by its unitId, whose first digits also decide regional
 * rules and the beginning of document codes.
 */
export interface Agency {
  unitId: string
  unitName: string
  unitAddr: string
  unitZip: string
  unitTel: string
  regionCode: string
  regionName: string
  /** The number of the agency's approval certificate. */
  checkCode: string
  /** What its accounts end in; the first agency's need no ending. */
  short: string
  city: string
  districts: string[]
  /** The middle of the city, for the maps. */
  lng: number
  lat: number
}

/**
 * For '320000' this gives unitId '32000001', telephone '025-8320000', certificate
 * 'TS73200032-2028' and house number 36. The address uses the first district, so the list can't be
 * empty.
 */
const agency = (
  regionCode: string, short: string, regionName: string, city: string, unitName: string,
  unitZip: string, areaCode: string, lng: number, lat: number, districts: string[],
): Agency => ({
  unitId: `${regionCode}01`,
  unitName,
  unitAddr: `${city}${districts[0]}安全路${Number(regionCode.slice(0, 2)) + 4}号`,
  unitZip,
  unitTel: `${areaCode}-8${regionCode.slice(0, 4)}00`,
  regionCode,
  regionName,
  checkCode: `TS7${regionCode.slice(0, 4)}0${regionCode.slice(0, 2)}-2028`,
  short,
  city,
  districts,
  lng,
  lat,
})

/**
 * The first four digits of each region code must differ, since nextCode in road.ts starts its
 * codes with them and counts by them.
 */
export const agencies: Agency[] = [
  agency('140000', '', '山西省', '太原市', '汾原特种设备检验所', '030001', '0351', 112.549, 37.871, ['迎泽区', '小店区', '万柏林区', '杏花岭区']),
  agency('320000', '32', '江苏省', '南京市', '江宁水岸特种设备检验所', '210001', '025', 118.797, 32.06, ['玄武区', '秦淮区', '鼓楼区', '建邺区']),
  agency('360000', '36', '江西省', '南昌市', '赣水特种设备检验所', '330001', '0791', 115.858, 28.683, ['东湖区', '西湖区', '青云谱区', '青山湖区']),
  agency('510000', '51', '四川省', '成都市', '锦江南岸特种设备检验所', '610001', '028', 104.066, 30.573, ['锦江区', '青羊区', '武侯区', '成华区']),
  agency('510400', '5104', '攀枝花市', '攀枝花市', '金沙特种设备检验所', '617000', '0812', 101.718, 26.582, ['东区', '西区', '仁和区']),
  agency('513400', '5134', '凉山彝族自治州', '西昌市', '邛海特种设备检验所', '615000', '0834', 102.264, 27.895, ['北城街道', '西城街道', '长安街道']),
  agency('650000', '65', '新疆维吾尔自治区', '乌鲁木齐市', '天山北麓特种设备检验所', '830001', '0991', 87.617, 43.825, ['天山区', '沙依巴克区', '新市区', '水磨沟区']),
]

/** Region 360000 fills in its forms in a way of its own. */
export const inRegion36 = ({ unitId }: { unitId: string }) => unitId.startsWith('36')

/**
 * The result is asserted, not checked: an unknown unitId gives undefined.
 */
export const agencyOf = (unitId: string) => agencies.find((agency) => agency.unitId === unitId)!
