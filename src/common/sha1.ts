const hex = (words: Iterable<number>, digits: number) => [...words].map((word) => word.toString(16).padStart(digits, '0')).join('')
const turn = (word: number, by: number) => (word << by) | (word >>> (32 - by))

/** The SHA-1 digest of a text as 40 hexadecimal digits: the form in which the server takes a password. */
export async function sha1(text: string): Promise<string> {
  const bytes = new TextEncoder().encode(text)
  const { subtle } = globalThis.crypto
  return subtle ? hex(new Uint8Array(await subtle.digest('SHA-1', bytes)), 2) : hex(digest(bytes), 8)
}

/** For plain http addresses, where browsers offer no digest. */
export function digest(bytes: Uint8Array): Uint32Array {
  const message = new DataView(new ArrayBuffer(((bytes.length + 72) >> 6) << 6))
  bytes.forEach((byte, index) => message.setUint8(index, byte))
  message.setUint8(bytes.length, 0x80)
  message.setUint32(message.byteLength - 4, bytes.length * 8)

  const state = Uint32Array.of(0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0)
  const words = new Uint32Array(80)
  for (let block = 0; block < message.byteLength; block += 64) {
    let [a, b, c, d, e] = state as unknown as [number, number, number, number, number]
    for (let i = 0; i < 80; i++) {
      words[i] = i < 16 ? message.getUint32(block + i * 4) : turn(words[i - 3]! ^ words[i - 8]! ^ words[i - 14]! ^ words[i - 16]!, 1)
      const mixed =
        i < 20 ? ((b & c) | (~b & d)) + 0x5a827999
        : i < 40 ? (b ^ c ^ d) + 0x6ed9eba1
        : i < 60 ? ((b & c) | (b & d) | (c & d)) + 0x8f1bbcdc
        : (b ^ c ^ d) + 0xca62c1d6
      ;[a, b, c, d, e] = [(turn(a, 5) + mixed + e + words[i]!) | 0, a, turn(b, 30), c, d]
    }
    ;[a, b, c, d, e].forEach((word, index) => (state[index]! += word))
  }
  return state
}
