import { expect, it, vi } from 'vitest'
import { serverFile } from './session'

vi.stubGlobal('localStorage', { getItem: () => 'https://inspection.example' })

it.each(['/files/a.png', 'files/a.png', '//elsewhere.example/a.png', '@elsewhere.example/a.png', '.elsewhere.example/a.png', 'https://elsewhere.example/a.png'])(
  'takes %s from the server itself',
  (path) => expect(new URL(serverFile(path)).host).toBe('inspection.example'),
)
