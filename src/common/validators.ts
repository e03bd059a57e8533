// Agreed for every page, also for those that are yet to come: what none uses now stays.
const matches = (pattern: RegExp) => (text: string | number) => pattern.test(String(text))

/** A positive whole number without a leading zero. */
export const isNumber = matches(/^[1-9]\d*$/)
/** A whole number other than 0. */
export const isInt = matches(/^-?[1-9]\d*$/)
export const isPwd = matches(/^[A-Za-z\d]{6,16}$/)
export const isLoginName = matches(/^[A-Za-z\d\u4e00-\u9fa5]+$/)
export const isEN = matches(/^[A-Za-z\d]+$/)
export const isChinese = matches(/^[\u4e00-\u9fa5]+$/)
export const isCnName = matches(/^[\u4e00-\u9fa5]{2,8}$/)
export const isIDCard = matches(/^[1-9]\d{5}(18|19|2\d|3\d)\d\d(0[1-9]|1[0-2])([0-2][1-9]|10|20|30|31)\d{3}[\dXx]$/)
/** A date as yyyy-MM-dd; 29 February is none. */
export const isDate = matches(
  /^(?!0000)\d{4}-((0[13578]|1[02])-(0[1-9]|[12]\d|3[01])|(0[469]|11)-(0[1-9]|[12]\d|30)|02-(0[1-9]|1\d|2[0-8]))$/,
)
export const isMobile = matches(/^0?1[34578]\d{9}$/)
export const isTEL = matches(/^\d{3,4}-\d{7,8}$/)
export const isCharacter = matches(/^[\u0000-\u00ff\u4e00-\u9fa5（）《》—；，。“”！]+$/)

const within = (count: number, lo: number, hi: number) => lo <= count && count <= hi

/** The width of a text: a Latin letter takes 1, a Chinese character 2. */
export const strlen = (text: string) => text.length + text.replace(/[\u0001-\u007e\uff60-\uff9f]/g, '').length
export const strCnLen = (text: string) => text.length
export const length = (text: string, lo: number, hi: number) => within(strlen(text), lo, hi)
export const isLength = (text: string, lo: number, hi: number) => within(text.length, lo, hi)
export const cnlength = isLength
