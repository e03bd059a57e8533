import type { State } from './state.ts'

export const signaturePath = (staffId: string) => `/files/signatures/${staffId}.svg`

/** A name as its owner would write it in a hurry: each character a little off the line. */
function signature(name: string) {
  const strokes = [...name].map((character, index) => {
    const tilt = [-9, 5, -4][index % 3]
    const x = 24 + index * 46
    return `<text x="${x}" y="${62 + (index % 2) * 6}" transform="rotate(${tilt} ${x} 60) skewX(-8)">${character}</text>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 180 90" width="180" height="90" fill="#1b2233" font-size="52" font-family="STXingkai,'Xingkai SC',KaiTi,STKaiti,'Kaiti SC','Noto Serif CJK SC',serif">${strokes.join('')}</svg>`
}

/** The image behind a signature's path, or nothing when nobody signs there. */
export function signatureImage(path: string, { staff }: State) {
  const signer = staff.find(({ staffId }) => signaturePath(staffId) === path)
  return signer && signature(signer.staffName)
}
