import { createServer, request, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'

/** A line to the server like a phone's: with a delay before each answer, and a limit for all of them together. */
export async function signalTo(server: string, { delay = 0, kilobytesPerSecond = Infinity } = {}) {
  const asked: string[] = []
  let faded = false
  let free = Promise.resolve()

  /** Each part waits until the line has carried those before it. */
  const carry = (part: Buffer) => (free = free.then(() => wait(part.length / kilobytesPerSecond)))

  async function pass(response: IncomingMessage, answer: ServerResponse) {
    await wait(delay)
    // The phone stays connected, but nothing comes through.
    if (faded) return
    answer.writeHead(response.statusCode!, response.headers)
    for await (const part of response) {
      await carry(part)
      answer.write(part)
    }
    answer.end()
  }

  const line = createServer((phone, answer) => {
    asked.push(phone.url!)
    const onward = request(server + phone.url, { method: phone.method, headers: phone.headers })
    // Either end may hang up at any time.
    onward.on('response', (response) => void pass(response, answer).catch(() => answer.destroy()))
    onward.on('error', () => answer.destroy())
    phone.pipe(onward)
  })
  await new Promise<void>((resolve) => line.listen(0, 'localhost', resolve))
  return {
    url: `http://localhost:${(line.address() as AddressInfo).port}`,
    /** The addresses that the phone has asked for. */
    asked,
    fade: () => (faded = true),
    close() {
      line.close()
      line.closeAllConnections()
    },
  }
}
