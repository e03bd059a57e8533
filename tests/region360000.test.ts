/*
 * Takes lifts, a dumbwaiter and an escalator of region 36 through the browser, from an inspector's
 * form to the uploaded record or the approved report. The tests share one app, but each logs in
 * anew and opens tasks of its own. What a form shows is checked on the page, and what it sends is
 * read from the newest call to addPaper. Records and reports both go to that path, so the log has
 * to be read at the right moment: a record before approve runs, its report afterwards.
 */
import type { Locator } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { calls, screenshot, startApp } from './app'
import { addPaper, answer, approve, as, back, chooseNextDate, choosePerson, draw, field, front, goOffline, isUncovered, judge, lifts, openRecord, openTask, passRest, says, sign, submitRecord, tap, turn, typeCell } from './road'

const app = await startApp()
afterAll(app.close)

test('two inspectors take a lift with 12 floors to an approved report', async () => {
  const inspector = await as(app, 'jianyan36')
  await openTask(inspector, '001')
  await lifts(inspector).first().getByRole('button', { name: '自检报告' }).click()
  const doors = front(inspector).locator('.landing-cells tr')
  // Thirteen cells: the car door, then landings 1 to 12. The same list is expected later of the
  // record's own table.
  const landings = ['轿门', ...Array.from({ length: 12 }, (_, floor) => String(floor + 1))]
  await expect.poll(() => doors.first().locator('td').allInnerTexts()).toEqual(landings)
  // The car door has no result for this item, so its cell holds a slash and the 12 landings hold a
  // tick each.
  expect(await doors.filter({ hasText: '6.7(1)' }).locator('td').allInnerTexts()).toEqual(['/', ...Array<string>(12).fill('√')])
  await back(inspector)
  await openRecord(inspector)
  const lift = await field(inspector, 'SBDM').inputValue()
  // No second inspector has been chosen yet, so the upload stops with a message.
  await tap(inspector, '上传记录')
  await says(inspector, '请选择检验人员!')
  await choosePerson(inspector, '选择检验人员')
  // Remembered for the comparison after the draft is loaded again, which shows that a draft keeps
  // the second inspector.
  const second = await field(inspector, 'JYRY2').innerText()
  await sign(inspector, 'cooperateMan')
  await judge(inspector, 'GJX', 1)
  await tap(inspector, '本地记录存储')
  await says(inspector, '报告存储成功')
  await back(inspector)
  await openRecord(inspector)
  await answer(inspector, '获取')
  await expect.poll(() => field(inspector, 'JYRY2').innerText()).toBe(second)
  await field(inspector, 'P3_7_1_1').fill('0.1')
  await choosePerson(inspector, '选择校核人')
  await tap(inspector, '提交校核')
  await says(inspector, '请将单选框选择完整!')

  // The table follows a number that a Chinese keyboard types in wide digits, and the number of the first landing numbers the others.
  await field(inspector, 'CZMS1').fill('１２')
  await typeCell(inspector, '层站', ['1'], 2)
  expect(await front(inspector).locator('.landings tr').first().locator('td').allInnerTexts()).toEqual(landings)
  // The keys 4, . and 5 in the landings' table also fill P6_3_1_1, the value that the report is
  // expected to carry at the end.
  await typeCell(inspector, '6.3(1)门扇之间间隙', ['4', '.', '5'], 2)
  expect(await field(inspector, 'P6_3_1_1').inputValue()).toBe('4.5')
  await screenshot(inspector, 'r36-landings')
  // The keypad leaves the last row in view, also where the phone is turned.
  const last = front(inspector).locator('.landings tr').last().locator('td').nth(2)
  // Opens the keypad, which stays open through the three screen sizes below until 完成 closes it.
  await last.click()
  for (const [width, height] of [[360, 640], [640, 360], [844, 390]] as const) {
    await turn(inspector, width, height)
    await expect.poll(() => isUncovered(last)).toBe(true)
  }
  await inspector.locator('.keypad').getByRole('button', { name: '完成' }).click()
  await tap(inspector, '提交校核')
  await says(inspector, '请将检验项选择完整!')

  await passRest(inspector)
  await screenshot(inspector, 'r36-items')
  // What a slip in their number would drop stays.
  await typeCell(inspector, '6.3(1)门扇与立柱间隙', ['3'], 6)
  // Twelve landings shrink to one while column 6 holds the 3 typed above. Submitting has to ask
  // first, and counts that one entry. After going on, the number is set back to 12 and the 3 is
  // still there to be sent in F2.
  await field(inspector, 'CZMS1').fill('1')
  await tap(inspector, '提交校核')
  await inspector.getByText('层门还填写了 1 处').waitFor()
  await screenshot(inspector, 'r36-slip')
  await answer(inspector, '继续填写')
  await field(inspector, 'CZMS1').fill('12')
  await tap(inspector, '提交校核')
  await says(inspector, '原始记录新增成功!')
  const record = (await calls(app, addPaper)).at(-1)!.fields
  // JYRY holds two numbers joined by a comma, one for each inspector. In F2 the 3 that survived
  // the slip comes before the ticks and slashes.
  expect(record).toMatchObject({ JYRY: expect.stringMatching(/^\d+,\d+$/), P2_1: '1', Z2_1: '1', X2_1: '3', JYJL: '1', F2: expect.stringMatching(/,3,.*√,√,\/,\//) })

  await approve(app, lift, {
    region: '36',
    sees: {
      jiaohe: async (page) => {
        // On a small phone, two rows of buttons leave the record its room.
        await turn(page, 360, 640)
        const buttons = front(page).locator('.button-bar nav button')
        // Buttons in one row share their offsetTop, so the number of different values is the
        // number of rows.
        expect(await buttons.evaluateAll((all) => new Set(all.map((button) => (button as HTMLElement).offsetTop)).size)).toBe(2)
        await screenshot(page, 'r36-verifier')
      },
      shenhe: (page) => screenshot(page, 'r36-report'),
    },
  })
  // By now the newest upload to this path is the report. It names just the first of the record's
  // two inspectors: from "a,b" it keeps "a".
  const report = (await calls(app, addPaper)).at(-1)!.fields
  expect(report).toMatchObject({ JYRY: record.JYRY!.split(',')[0], P6_3_1_1: '4.5', JYJL: '1' })
})

test('a lift signed for without a network in the morning is uploaded in the evening, and the next one begins with its results', async () => {
  const inspector = await as(app, 'jianyan36')
  await openTask(inspector, '003')
  // The task is opened while there is still a connection, the record itself without one.
  await goOffline(inspector)
  await openRecord(inspector)
  await field(inspector, 'cooperateMan').click()
  await draw(inspector)
  await back(inspector)
  await inspector.getByRole('button', { name: '继续填写' }).click()
  await tap(inspector, '确定')
  await tap(inspector, '选择校核人')
  await front(inspector).getByText('人员名单没有加载成功').waitFor()
  await screenshot(inspector, 'r36-no-names')
  // Closes the sheet whose names did not load and not the form: the signature below goes into the
  // same record.
  await inspector.goBack()
  await sign(inspector, 'checkMan')
  await judge(inspector, 'GJX', 1)
  await field(inspector, 'P3_7_1_1').fill('0.1')
  await typeCell(inspector, '层站', ['1'], 2)
  await passRest(inspector)
  await tap(inspector, '本地记录存储')
  await says(inspector, '报告存储成功')
  await back(inspector)

  await inspector.context().setOffline(false)
  await openRecord(inspector)
  await inspector.getByRole('button', { name: '获取', exact: true }).click()
  await says(inspector, '报告获取成功')
  // naturalWidth stays 0 until a picture has been decoded, so a width above 100 proves that the
  // signature drawn offline came back as an image and not just as an empty element.
  await expect.poll(() => field(inspector, 'cooperateMan').locator('img').evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(100)
  await choosePerson(inspector, '选择检验人员')
  // The copy has to be taken before the upload, which leads back to the list. It is pasted into
  // the second lift below.
  await tap(inspector, '复制记录')
  await says(inspector, '报告复制成功')
  await submitRecord(inspector)
  const record = (await calls(app, addPaper)).at(-1)!.fields
  expect(record).toMatchObject({ cooperateMan: expect.stringContaining('.png'), checkMan: expect.stringContaining('.png'), JYJL: '1' })

  await lifts(inspector).nth(1).getByRole('button', { name: '原始记录' }).click()
  await inspector.getByRole('dialog').getByRole('button').last().click()
  // SBDM is empty until the lift's own data is in the form, and the paste has to wait for that.
  await expect.poll(() => field(inspector, 'SBDM').inputValue()).not.toBe('')
  await tap(inspector, '粘贴记录')
  await says(inspector, '获取复制记录成功!')
  await choosePerson(inspector, '选择检验人员')
  await sign(inspector, 'cooperateMan')
  await judge(inspector, 'GJX', 1)
  // It is higher than the table has room for.
  await field(inspector, 'CZMS1').fill('45')
  await says(inspector, '输入的层数必须在40层之内!')
  // 45 is above the limit of 40, yet the message does not change what was typed.
  expect(await field(inspector, 'CZMS1').inputValue()).toBe('45')
  await typeCell(inspector, '层站', ['1'], 2)
  await submitRecord(inspector)
  const next = (await calls(app, addPaper)).at(-1)!.fields
  // CZMS1 keeps the 45 while the landings in F2 are numbered up to 40, where the table ends.
  // P3_7_1_1 was not typed for this lift: its 0.1 came with the paste.
  expect(next).toMatchObject({ CZMS1: '45', F2: expect.stringMatching(/^1,2,.*,39,40,/), P3_7_1_1: '0.1', X2_1: '3', JYJL: '1' })
  // What belongs to the first lift alone, and the signature given for it, must not come along with
  // the paste.
  for (const own of ['SBDM', 'CPBH', 'cooperateMan']) expect(next[own]).not.toBe(record[own])
})

test("a dumbwaiter's landings are called what the building calls them", async () => {
  const inspector = await as(app, 'jianyan36', {})
  await openTask(inspector, '006')
  await openRecord(inspector)
  // These cells are text boxes, unlike those of the lift's table that open a keypad, so a name
  // such as G can be typed.
  const numbers = front(inspector).locator('.landings tr').first().getByRole('textbox')
  // Each pair holds a zero-based position and a name. The last landing is filled first, so its 2
  // has to survive what is typed before it in the row.
  for (const [landing, name] of [[2, '2'], [0, 'Ｂ１'], [1, 'G']] as const) {
    await numbers.nth(landing).tap()
    // insertText fires an input event without key presses, much as a phone's input method does, so
    // the cell can not rely on keydown.
    await inspector.keyboard.insertText(name)
    // The phone's own keyboard covers more than half of the screen.
    const { y, height } = (await numbers.nth(landing).boundingBox())!
    // The cell has to lie within the top 100 pixels to stay above the keyboard, and must keep its
    // height of 43 there.
    expect([y < 100, height]).toEqual([true, 43])
  }
  await screenshot(inspector, 'r36-dumbwaiter')
  await choosePerson(inspector, '选择检验人员')
  await sign(inspector, 'cooperateMan')
  await judge(inspector, 'GJX', 1)
  await field(inspector, 'P5_1_1_1').fill('95')
  await submitRecord(inspector)
  // The wide Ｂ１ is sent as a narrow B1, and the names follow the order of the landings, not the
  // order of typing.
  expect((await calls(app, addPaper)).at(-1)!.fields.F2).toMatch(/^B1,G,2,/)
})

test('an escalator comes from its firm\'s report to the inspection\'s, which tells the conditions on site and what is to be inspected again', async () => {
  const inspector = await as(app, 'jianyan36')
  await openTask(inspector, '005')
  await lifts(inspector).first().getByRole('button', { name: '自检报告' }).click()
  await expect.poll(() => front(inspector).locator('[data-field=P10_3_1]').innerText()).toContain('√')
  await front(inspector).getByRole('checkbox', { name: '自动扶梯', checked: true }).first().waitFor()
  await screenshot(inspector, 'r36-firm')
  await back(inspector)

  await openRecord(inspector)
  // Kept because the approval needs this code, and the re-inspection at the end has to show the
  // same one.
  const lift = await field(inspector, 'SBDM').inputValue()
  await choosePerson(inspector, '选择检验人员')
  await sign(inspector, 'cooperateMan')
  await judge(inspector, 'GJX', 2)
  // A second tap leaves the weather as it is, and so the safety of the site.
  for (const [code, tapped] of [['weather', 3], ['weather', 3], ['confirmResult', 1], ['confirmResult', 1]] as const) await judge(inspector, code, tapped)
  // The field gets a 4 and the button below turns it negative: the report is expected to say -4.
  await field(inspector, 'temperature').fill('4')
  // An iPhone's keys for numbers lack the minus.
  await tap(inspector, '负号')
  for (const [code, value] of [['P4_6_1_1', '3'], ['P4_6_1_2', '5'], ['P4_6_1_3', '3'], ['P10_3_1_1', '0.4']] as const) await field(inspector, code).fill(value)
  await passRest(inspector)
  // Failing the sub-item makes the form ask for another choice, which the next step gives in X4_7.
  // The upload then holds 2 in P4_7, Z4_7 and X4_7 alike.
  await judge(inspector, 'P4_7_1', 2)
  await says(inspector, '请重新选择!')
  await field(inspector, 'X4_7').selectOption('2')
  // A key item that failed by itself.
  await field(inspector, 'P6_1').selectOption('2')
  await submitRecord(inspector)
  const record = (await calls(app, addPaper)).at(-1)!.fields
  expect(record).toMatchObject({ SBPZ: '1', P4_7: '2', Z4_7: '2', X4_7: '2', P4_5: '1', JYJL: '2', weather: '3', confirmResult: '1', checkMan: expect.stringContaining('signature'), confirmMan: '' })

  await approve(app, lift, {
    region: '36',
    sees: {
      jiaohe: async (page) => {
        expect(await front(page).getByRole('button', { name: '记录退回' }).count()).toBe(0)
        // The inspector's upload had an empty confirmMan, so this picture was not part of it.
        await field(page, 'confirmMan').getByRole('img').waitFor()
      },
      shenhe: async (page) => {
        await screenshot(page, 'r36-escalator')
        await front(page).locator('[data-field=P4_7]', { hasText: '不合格' }).waitFor()
        await front(page).getByRole('checkbox', { name: '雨', checked: true }).waitFor()
        await front(page).getByText('工具箱02。').waitFor()
      },
    },
  })
  const report = (await calls(app, addPaper)).at(-1)!.fields
  // P4_7_1 was failed as a sub-item and is listed as 4.7（1）, while P6_1 was failed as a whole and
  // is listed as 6.1. The record's SBPZ of 1 has become the text 自动扶梯, and the 4 with its minus is
  // -4.
  expect(report).toMatchObject({ SBPZ: '自动扶梯', temperature: '-4', P10_3_1_1: '0.4', UNQUALIFIED: '4.7（1）:C、6.1:B' })

  await back(inspector)
  await back(inspector)
  await openTask(inspector, '014')
  await openRecord(inspector, 1, '复检记录')
  expect(await field(inspector, 'SBDM').inputValue()).toBe(lift)
  // Only the two failed items are asked for again.
  expect(await front(inspector).locator('.item header b').allInnerTexts()).toEqual(['4.7（1）', '6.1'])
  expect(await field(inspector, 'YQSB').inputValue()).toBe('工具箱02。')
  // The codes count places in this list: P1 is 4.7（1） and P2 is 6.1, whatever codes they had in
  // the first record.
  for (const code of ['P1_1', 'P2_1']) await judge(inspector, code, 1)
  await choosePerson(inspector, '选择校核人')
  await tap(inspector, '上传复检记录')
  await says(inspector, '上传复检记录成功!')
})

test('a new installation is measured only where its documents do not suffice, and lends its record to the next lift', async () => {
  const inspector = await as(app, 'jianyan36')
  await openTask(inspector, '008')
  await openRecord(inspector, 1, '监督记录')
  const lift = await field(inspector, 'SBDM').inputValue()
  await tap(inspector, '提交校核')
  await says(inspector, '请先选择校核人')
  // What is missing stays marked where there is no draft.
  await tap(inspector, '获取本地记录')
  await says(inspector, '尚无本地数据')
  // The submission that stopped for lack of a verifier set this mark, and looking for a draft that
  // does not exist must not clear it.
  expect(await front(inspector).locator('[name=handler].missing').count()).toBe(1)
  await choosePerson(inspector, '选择校核人')
  await sign(inspector, 'cooperateMan')
  await sign(inspector, 'checkMan')
  await judge(inspector, 'GJX', 1)
  for (const [code, value] of [['P3_7_1_1', '0.1'], ['P6_9_1_1', '8'], ['P6_9_2_1', '8'], ['F3_1_1', '0.46']] as const) await field(inspector, code).fill(value)
  await passRest(inspector)
  await chooseNextDate(inspector)

  // The landings' numbers are in view where the page leads to them and at its end, and no cell moves when the keypad closes.
  const rows = front(inspector).locator('.landings tr')
  // The second cell of the first row holds a landing's number. The second cell of the last row is
  // the one whose keypad `done` closes.
  const [number, last] = [rows.first(), rows.last()].map((row) => row.locator('td').nth(1)) as [Locator, Locator]
  const done = inspector.getByRole('group', { name: '6.12门锁滚轮与轿门地坎间隙 第2列' }).getByRole('button', { name: '完成' })
  for (const [width, height] of [[360, 640], [640, 360]] as const) {
    await turn(inspector, width, height)
    await field(inspector, 'SBDM').scrollIntoViewIfNeeded()
    await tap(inspector, '提交校核')
    await says(inspector, '请将单选框选择完整!')
    await expect.poll(() => isUncovered(number)).toBe(true)
    await front(inspector).locator('.paper').evaluate((paper) => paper.scrollTo(0, paper.scrollHeight))
    expect(await isUncovered(number)).toBe(true)
    await last.click()
    // The keypad has come to rest.
    await done.click({ trial: true })
    // Measured with the keypad open and compared once it has gone, so that any jump of the table
    // shows.
    const place = await last.boundingBox()
    await done.click()
    await done.waitFor({ state: 'detached' })
    expect(await last.boundingBox()).toEqual(place)

    // Who scrolls on with the keypad open finds the buttons in their place.
    await last.click()
    await done.click({ trial: true })
    await front(inspector).locator('.paper').evaluate((paper) => paper.scrollTo(0, 0))
    await expect.poll(() => isUncovered(front(inspector).getByRole('button', { name: '提交校核' }))).toBe(true)
  }
  await typeCell(inspector, '层站', ['1'], 2)
  // Here a mark leaves the keypad open, for another one.
  await typeCell(inspector, '6.7(1)自动关闭层门装置', ['×', '√'], 2)

  const sills = front(inspector).locator('.landings tr', { hasText: '6.1门地坎距离' }).locator('td')
  // A set with one member means that every cell of the row holds a slash.
  expect(new Set(await sills.allInnerTexts())).toEqual(new Set(['/']))
  await judge(inspector, 'P6_1_1', 2)
  await field(inspector, 'X6_1').selectOption('1')
  await tap(inspector, '提交校核')
  await says(inspector, '请将单选框选择完整!')
  // Failing P6_1_1 turns the slashes into cells that have to be filled, so the stopped submission
  // marks the whole row.
  expect(await sills.evaluateAll((cells) => cells.every((cell) => cell.matches('.missing')))).toBe(true)
  await expect.poll(() => isUncovered(sills.first())).toBe(true)
  await screenshot(inspector, 'r36-supervision')
  // With the result back at 1, the cells of that row no longer stop the submission.
  await judge(inspector, 'P6_1_1', 1)
  // Beside sufficient documents one result is left on site, which takes one tap.
  await field(inspector, 'X6_1').getByRole('button').click()
  await tap(inspector, '复制记录')
  await says(inspector, '报告复制成功')
  await tap(inspector, '提交校核')
  await says(inspector, '原始记录新增成功!')

  await openRecord(inspector, 2, '监督记录')
  await tap(inspector, '粘贴记录')
  await says(inspector, '获取复制记录成功')
  // The paste brings the measured 0.46 but no signature, whose field shows its prompt again.
  expect([await field(inspector, 'F3_1_1').inputValue(), await field(inspector, 'cooperateMan').innerText()]).toEqual(['0.46', '点击添加签名'])

  // Approves the first lift by the code read at the start, while the inspector's page still shows
  // the form of the second.
  await approve(app, lift, {
    region: '36',
    inspection: '监检',
    sees: {
      jiaohe: async (page) => expect(await front(page).getByRole('button', { name: '复制记录' }).count()).toBe(0),
      shenhe: async (page) => {
        await front(page).locator('[data-field=P6_1_1]', { hasText: '资料确认符合' }).waitFor()
        // The pattern matches a label with nothing after its colon, so a count of 0 means that
        // none of the three is printed empty.
        expect(await front(page).getByText(/^(检验机构地址|邮政编码|联系电话)：$/).count()).toBe(0)
      },
    },
  })
  const report = (await calls(app, addPaper)).at(-1)!.fields
  // X6_1 is 3 from the single tap, not the 1 that was selected while P6_1_1 was failed.
  expect(report).toMatchObject({ SGLB: '安装', JYRY: '3600001', Z6_1: '1', X6_1: '3', REPORTTYPE: '4' })
})
