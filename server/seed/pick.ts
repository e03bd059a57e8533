/** The same number for the same seed on every start, so that the sample data never moves. */
const scatter = (seed: number) => {
  const x = Math.imul(seed + 1, 0x9e3779b1) >>> 0
  return (Math.imul(x ^ (x >>> 15), 0x85ebca6b) >>> 0) / 2 ** 32
}

export const pick = <T>(list: readonly T[], seed: number) => list[Math.floor(scatter(seed) * list.length)]!

export const between = (low: number, high: number, seed: number) => low + Math.floor(scatter(seed) * (high - low + 1))

const surnames = [...'王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕']
const given = [
  '建国', '志强', '海燕', '文斌', '晓东', '丽华', '国栋', '静', '伟', '雪梅', '永刚', '思远', '敏', '立新', '春生',
  '佳怡', '明辉', '子涵', '玉兰', '浩然', '秀英', '振华', '婷', '鹏', '俊杰', '慧敏', '卫东', '欣然', '磊', '云飞',
]

export const personName = (seed: number) => pick(surnames, seed * 7 + 1) + pick(given, seed * 13 + 5)

export const mobile = (seed: number) => `1${pick(['38', '39', '56', '77', '86', '99'], seed)}0000${String(between(0, 9999, seed * 3)).padStart(4, '0')}`

/** A day as "2026-03-09", so many days from today. */
export function day(offset = 0, months = 0) {
  const date = new Date()
  date.setHours(12, 0, 0, 0)
  if (months) date.setMonth(date.getMonth() + months, Math.min(date.getDate(), 28))
  date.setDate(date.getDate() + offset)
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()].map((part) => String(part).padStart(2, '0')).join('-')
}
