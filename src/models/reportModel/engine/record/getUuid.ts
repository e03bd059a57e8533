/** The number of an upload: 32 random hexadecimal digits, of which the 15th is always 4 and the 20th from 8 to b. */
export function getUuid(): string {
  const digits = [...crypto.getRandomValues(new Uint8Array(32))].map((byte) => byte & 15)
  digits[14] = 4
  digits[19] = 8 | (digits[19]! & 3)
  return digits.map((digit) => digit.toString(16)).join('')
}
