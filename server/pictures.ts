import type { State } from './state.ts'

/** Where an image lies under the server's address. */
export const signatureFile = (staffId: string) => `files/signature-${staffId}.svg`
export const photoFile = (name: string) => `files/photo-${name}.svg`

/** A name as its owner would write it in a hurry: each character a little off the line. */
function signature(name: string) {
  const strokes = [...name].map((character, index) => {
    const tilt = [-9, 5, -4][index % 3]
    const x = 24 + index * 46
    return `<text x="${x}" y="${62 + (index % 2) * 6}" transform="rotate(${tilt} ${x} 60) skewX(-8)">${character}</text>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 180 90" width="180" height="90" fill="#1b2233" font-size="52" font-family="STXingkai,'Xingkai SC',KaiTi,STKaiti,'Kaiti SC','Noto Serif CJK SC',serif">${strokes.join('')}</svg>`
}

const scenes: Record<string, string> = {
  1: '<rect x="110" y="60" width="100" height="170" fill="#8d99a6"/><path d="M160 60v170" stroke="#5d6873" stroke-width="4"/><circle cx="235" cy="150" r="7" fill="#d9822b"/>',
  2: '<circle cx="160" cy="140" r="62" fill="none" stroke="#5d6873" stroke-width="20"/><path d="M98 140v100M222 140v100" stroke="#8d99a6" stroke-width="6"/>',
  3: '<rect x="100" y="50" width="120" height="180" rx="6" fill="#8d99a6"/><path d="M120 80h80M120 110h80M120 140h80M120 170h50" stroke="#dfe5ea" stroke-width="8"/>',
}

const photo = (name: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 240" width="320" height="240"><rect width="320" height="240" fill="#dfe5ea"/>${scenes[name.at(-1)!] ?? scenes[1]}</svg>`

/** What was uploaded or is drawn for an image's path, or nothing when there is none. */
export function pictureAt(path: string, { files, staff, firms }: State) {
  if (files.has(path)) return files.get(path)
  const [, kind, name = ''] = /^\/files\/(signature|photo)-(\d+)\.svg$/.exec(path) ?? []
  if (kind === 'photo') return photo(name)
  const signer = kind && [...staff, ...firms.flatMap((firm) => firm.staff)].find(({ staffId }) => staffId === name)
  return signer ? signature(signer.staffName) : undefined
}
