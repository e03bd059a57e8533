import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { post } from './http'

let server: Server
let url = ''

/** Sends its answer in pieces, 100 ms apart; at /stalled the last one stays away. */
beforeAll(async () => {
  server = createServer(async (request, response) => {
    for (const piece of ['{"flag"', ':', '"1', '"']) {
      response.write(piece)
      await wait(100)
    }
    if (request.url !== '/stalled') response.end('}')
  })
  await new Promise<void>((resolve) => server.listen(0, 'localhost', resolve))
  url = `http://localhost:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

test('a slow answer is awaited as long as more of it comes', async () => {
  expect(await post(`${url}/slow`, '', {}, 300)).toEqual({ status: 200, body: { flag: '1' } })
  await expect(post(`${url}/stalled`, '', {}, 300)).rejects.toThrow()
})
