import type { ServerResponse } from 'node:http'
import type { Staff } from './state.ts'

/** A message as phones take it. */
export interface Message {
  sendId: string
  taskId: string
  content: string
  /** 1 offers a task to whoever takes it first. */
  type: string
  state: '0' | '1'
  createDate: string
}

/** Sends messages to the phones that listen; one that nobody hears waits for the person's next phone. */
export class Pushes {
  private phones = new Map<ServerResponse, string>()
  private unheard: { staffId: string; line: string }[] = []
  /** Ids go on from the clock, so that a new day repeats none that a phone still keeps. */
  private lastId = Date.now()

  constructor(staff: Staff[]) {
    for (const { staffId, account } of staff) if (account) this.send(staffId, { content: '请核对本周的检验任务，合理安排现场检验时间。' })
  }

  listen(staffId: string, response: ServerResponse) {
    // A proxy that held the answer back until it is complete would keep every message.
    response.writeHead(200, { 'Content-Type': 'application/x-ndjson; charset=utf-8', 'Cache-Control': 'no-store', 'X-Accel-Buffering': 'no' })
    response.flushHeaders()
    response.on('close', () => this.phones.delete(response))
    this.phones.set(response, staffId)
    for (const { line } of this.unheard.filter((one) => one.staffId === staffId)) response.write(line)
    this.unheard = this.unheard.filter((one) => one.staffId !== staffId)
  }

  send(staffId: string, message: Partial<Message>) {
    const payload: Message = { sendId: String(++this.lastId), taskId: '', content: '', type: '2', state: '0', createDate: new Date().toLocaleString('sv').slice(0, 16), ...message }
    const line = `${JSON.stringify({ title: '电梯检验', payload })}\n`
    const phones = [...this.phones].filter(([, owner]) => owner === staffId)
    for (const [phone] of phones) phone.write(line)
    if (!phones.length) this.unheard.push({ staffId, line })
  }
}
