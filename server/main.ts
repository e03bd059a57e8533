/*
 * Runs the practice server: one address for the built app, the pictures, the operations under
 * /hqlx/ and the controls under /practice/. `answer` picks the way by path. `operate` reads the
 * fields, lets an arranged mishap happen, finds the staff member by token and wraps the
 * operation's result in a reply with a flag. The state, the mishaps and the push listeners live in
 * variables that all requests share, and a reset replaces the three together.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { send, sendApp, sendFile } from './files.ts'
import { Refusal } from './operation.ts'
import { operations } from './operations.ts'
import { other } from './other.ts'
import { Practice, type Mishap } from './practice.ts'
import { Pushes, type Message } from './pushes.ts'
import { readBody, readFields } from './requests.ts'
import { pictureAt } from './pictures.ts'
import { agencies } from './seed/agencies.ts'
import { practicePassword } from './seed/staff.ts'
import { open } from './session.ts'
import { createState } from './state.ts'

export interface Options {
  /** 0 takes any free port. */
  port?: number
  /** The folder of the built app. */
  dist?: string
  /** How many milliseconds each answer takes, as over a weak signal. */
  late?: number
  /** Whether it does what another server may do. */
  otherwise?: boolean
}

/** The practice inspection server: the app's files and a day's sample work, on one address. */
export async function startServer({ port = 0, dist = 'dist', late = Number(process.env.LATE ?? 0), otherwise = !!process.env.OTHER }: Options = {}) {
  // Both variants have the same open paths, so `operate` may test a path against `open` and then
  // call it in `served.open`.
  const served = otherwise ? other : { open, operations }
  // A reset assigns these three anew, so read them at the moment of use and keep no copy.
  let state = createState()
  let practice = new Practice()
  let pushes = new Pushes(state.staff)

  async function operate(path: string, request: IncomingMessage, response: ServerResponse) {
    const { fields, upload } = await readFields(await readBody(request), request.headers['content-type'])
    // The mishap is met before the token is looked at, so it can strike a login as well.
    const mishap = practice.meet(path, fields)
    // A delay takes the place of `late` and isn't added to it: with `late` 200 and no `ms`, the
    // wait is 1000. After it the call goes on as usual, while the other mishaps end it before the
    // operation changes anything.
    await wait(mishap?.how === 'delay' ? (mishap.ms ?? 1000) : late)
    if (mishap?.how === 'fail') return breakOff(response)
    if (mishap?.how === 'expire') return json(response, { flag: '0', message: '登录已过期' }, 401)
    if (mishap?.how === 'refuse') return json(response, { flag: '0', message: mishap.message ?? '服务器拒绝了请求' })

    const staffId = state.sessions.get(String(request.headers['x-token']))
    const staff = state.staff.find((person) => person.staffId === staffId)
    // The response is handed over to `pushes`, and no JSON reply is sent here.
    if (staff && path === '/hqlx/mob/QlxMobPush/receive') return pushes.listen(staff.staffId, response)
    try {
      // Comes before the check for staff, since whoever logs in has no token yet.
      if (path in open) return json(response, { flag: '1', data: served.open[path]!(fields, state), message: '' })
      if (!staff) return json(response, { flag: '0', message: '登录已过期' }, 401)
      const operation = served.operations[path]
      if (!operation) return json(response, { flag: '0', message: '没有这个操作' }, 404)
      // Without the null, JSON would drop `data` from the reply of an operation that returns
      // nothing.
      json(response, { flag: '1', data: operation(fields, staff, state, upload) ?? null, message: '' })
    } catch (error) {
      // A refusal is an ordinary reply with status 200 and flag "0". Other errors go on to the
      // handler in `createServer`, which answers 500.
      if (!(error instanceof Refusal)) throw error
      json(response, { flag: '0', data: null, message: error.message })
    }
  }

  /** For tests and curious people: what was asked, and what the next calls are to meet. */
  async function control(path: string, query: URLSearchParams, request: IncomingMessage, response: ServerResponse) {
    // For the host "localhost:8080" the origin has to end in "//localhost:8080". A request without
    // an origin, as from a command line, passes.
    const { origin, host } = request.headers
    // A page from elsewhere that is open in the same browser has no say here.
    if (origin && !origin.endsWith(`//${host}`)) return json(response, { ok: false }, 403)
    if (path === '/practice/calls') {
      const wanted = query.get('path')
      return json(response, practice.calls.filter((call) => !wanted || call.path === wanted))
    }
    if (path === '/practice/next' && request.method === 'POST') {
      const mishap = JSON.parse((await readBody(request)).toString()) as Mishap
      // A mishap for a path that no operation has would never be met, so it is turned down with
      // 400.
      const known = mishap.path in operations || mishap.path in open
      if (known) practice.arrange(mishap)
      return json(response, { ok: known }, known ? 200 : 400)
    }
    if (path === '/practice/push' && request.method === 'POST') {
      const { account, ...message } = JSON.parse((await readBody(request)).toString()) as Partial<Message> & { account: string }
      const staff = state.staff.find((person) => person.account === account)
      if (staff) pushes.send(staff.staffId, message)
      return json(response, { ok: !!staff }, staff ? 200 : 400)
    }
    if (path === '/practice/reset' && request.method === 'POST') {
      // The state comes first, because `pushes` is built from its staff. Sessions are part of the
      // state and are replaced with it.
      state = createState()
      practice = new Practice()
      pushes = new Pushes(state.staff)
      return json(response, { ok: true })
    }
    json(response, { ok: false }, 404)
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    // The base is there only because `URL` can't read a bare path; its host is not used.
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://practice')
    // Decoding can bring back what parsing left alone: "/..%2Fa" becomes "/../a". `sendApp`
    // therefore checks the folder itself. A malformed escape throws and ends as a 500.
    const path = decodeURIComponent(pathname)
    if (path.startsWith('/hqlx/') && request.method === 'POST') return operate(path, request, response)
    if (path.startsWith('/practice/')) return control(path, searchParams, request, response)
    const picture = pictureAt(path, state)
    if (picture) return sendFile(response, path, picture)
    await sendApp(response, dist, path)
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => {
      console.error(request.method, request.url, error)
      // Once the headers are out, the status can't change any more: cutting the connection is the
      // only way left to show the failure.
      if (response.headersSent) response.destroy()
      else json(response, { flag: '0', message: '服务器出错' }, 500)
    })
  })
  // If the port is taken, the error rejects the start instead of leaving it waiting.
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, 'localhost', resolve))

  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    /** The people who can log in. */
    accounts: state.staff.filter(({ account }) => account),
    close: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve())
        // `close` calls back only when the open connections have ended, and a push listener could
        // hold one for long.
        server.closeAllConnections()
      }),
  }
}

const json = (response: ServerResponse, body: unknown, status?: number) =>
  send(response, JSON.stringify(body), { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' }, status)

/** Breaks the connection in the middle of the answer: before it, a browser would quietly ask again. */
function breakOff(response: ServerResponse) {
  // Promises 1000 bytes and sends one, so the client can't take the answer for complete. The
  // connection is destroyed only after that byte is written.
  response.writeHead(200, { 'Content-Type': 'application/json; charset=utf-8', 'Content-Length': 1000 })
  response.write('{', () => response.destroy())
}

// Holds only when this module is the command itself; an import just gets `startServer`.
if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) {
  const { url, accounts } = await startServer({ port: Number(process.env.PORT ?? 8080) })
  for (const { unitId, regionCode, regionName } of agencies) {
    console.log(`\n  ${regionCode} ${regionName}`)
    for (const { duty, account, staffName } of accounts.filter((one) => one.unitId === unitId)) console.log(`    ${duty}  ${account!.padEnd(14)}${staffName}`)
  }
  // Last, where it stays in view.
  console.log(`\n  ${url}\n  密码都是 ${practicePassword}，区域选“通用”\n`)
}
