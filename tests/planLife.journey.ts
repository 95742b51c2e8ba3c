/*
 * Follows plans after the first writing: made from a template, handed to another director, found
 * again and changed once published. The pages are driven by their visible words, and the result is
 * then read from the sandbox, where `fieldwork` holds the days, `workflow` the commands and
 * `templates` the templates. Several tests let the server refuse or lose an answer midway, so the
 * next tap has to continue from a half-finished state without doing anything twice.
 */
import { expect, it } from 'vitest'
import { chooseTeam } from './daySteps'
import { glance, state, switchSandbox, useSandbox } from './harness'
import {
  accept,
  changePlan,
  fromMenu,
  openRow,
  press,
  scan,
  setClock,
  signedIn,
  turnWheel,
  type,
} from './steps'

useSandbox()

/**
 * Days of the same plan share one `parentId`, which is how the last test counts them.
 */
interface Day {
  parentId: string
  content: string
  directorName: string
  workers: { personName: string }[]
}
/**
 * Gives the first day with this content. The `!` only quiets the compiler: without a match the
 * caller gets undefined and fails when it reads a field.
 */
const dayOf = async (content: string) =>
  (await state<{ days: Day[] }>('fieldwork')).days.find(day => day.content === content)!

it('a plan is made from a template, which is kept up to date', async () => {
  await setClock()
  const phone = await signedIn('director')
  await phone.tap('工作台')
  await phone.tap('作业计划编制')
  await phone.tap('模板库')
  await phone.at('pages/quorlin/daily/planTemplate')
  await phone.page.getByRole('radio', { name: '更换台区漏电保护器' }).click()
  await phone.tap('确定')
  await phone.at('pages/quorlin/daily/dailyPlanning')
  await phone.sees('四级')
  await type(phone, '请输入作业地点', '云溪镇滨江路配电室')
  await phone.tap('保存为模板')
  await phone.sees('模板保存成功')
  await openRow(phone, '计划结束时间')
  await turnWheel(phone, 3)
  await phone.tap('确定')
  await phone.page.waitForTimeout(glance)
  // Both came with the template.
  const body = { person: { pool: 'FORBIDDEN' } }
  // The answers arrive with status 200; it is their content that bars the person. Two are enough
  // for the director and the one worker, so the first submission is stopped with both names and
  // the second passes.
  await switchSandbox({ fail: { path: 'full_worker_persons/personId', status: 200, body, times: 2 } })
  await phone.tap('提交')
  await phone.sees('周明远、林小川不能参加作业')
  await phone.tap('提交')
  await phone.sees('提交成功')

  // The newest command is the last one in the list.
  const [sent] = await state<{ command: object }[]>('workflow').then(all => all.slice(-1))
  expect(sent!.command).toMatchObject({
    location: '云溪镇滨江路配电室',
    content: '更换台区漏电保护器',
    workCharacter: '03',
    riskLevel: 4,
    workers: [{ name: '林小川' }],
  })
  const templates = await state<{ templateData: { location: string } }[]>('templates')
  // Compared as a whole and in order, so a template too many would fail as well as a wrong place.
  expect(templates.map(({ templateData }) => templateData.location)).toEqual([
    '云溪镇河口村 1 至 3 号台区',
    '云溪镇滨江路配电室',
  ])
})

it('what was written from a template is kept as a new one after somebody has deleted that', async () => {
  // The two sign in one after the other, as each `await` ends before the next begins. Both must
  // have the library open before the template is deleted.
  const [phone, other] = [await signedIn('director'), await signedIn('director')]
  for (const each of [phone, other]) {
    await fromMenu(each, '作业计划编制', 'pages/quorlin/daily/dailyPlanning')
    await each.tap('模板库')
  }
  await phone.page.getByRole('radio', { name: '更换台区漏电保护器' }).click()
  await phone.tap('确定')
  await phone.sees('四级')
  await other.page.getByRole('button', { name: '删除' }).locator('visible=true').last().click()
  await accept(other, '确定删除该作业信息模板？')
  await other.sees('模板删除成功')
  await phone.tap('保存为模板')
  await phone.sees('模板不存在')
  // The form still belonged to the deleted template, so the first attempt was refused. The same
  // button now keeps it as a new one.
  await phone.tap('保存为模板')
  await phone.sees('模板保存成功')
  expect(await state<object[]>('templates')).toHaveLength(2)
})

it('a running plan is handed to another director with two more workers, although an answer gets lost', async () => {
  const phone = await signedIn('director')
  const card = phone.page.locator('article', { hasText: '低压接户线消缺' })
  await chooseTeam(phone, '低压接户线消缺', '何平', '周明远', '郑伟')
  // Only the change of director fails, and only once. The workers are already stored then, and the
  // form has to show this and still keep the chosen director.
  await switchSandbox({ fail: { path: '_director', message: '暂不受理', times: 1 } })
  await press(phone, '提交')
  await phone.sees('班组成员已更新，负责人未变更：暂不受理')
  await phone.sees('林小川、陈立、周明远、郑伟')
  await phone.page.locator('.form-row', { hasText: '修改后工作负责人' }).getByText('何平').waitFor()

  await switchSandbox({ loseAnswer: { path: '_director', times: 1 } })
  // This time the change arrives but its answer is lost. The double click adds a further chance to
  // send it twice.
  await phone.page.getByRole('button', { name: '提交', exact: true }).dblclick()
  await phone.sees('人员调整更新成功')
  await phone.at('pages/comm/home')
  const day = await dayOf('低压接户线消缺')
  expect(day.directorName).toBe('何平')
  // The exact list shows that the two new workers were added once, although the form was submitted
  // again.
  expect(day.workers.map(worker => worker.personName)).toEqual(['林小川', '陈立', '周明远', '郑伟'])
  // The plan is no longer his.
  await card.getByRole('button', { name: '人员变更' }).waitFor({ state: 'detached' })
})

it("plans are found by a word, and by a person's code", async () => {
  const phone = await signedIn('supervisor')
  const { page } = phone
  // Limited to visible cards on the daily pages, since those of the home page would also be
  // counted.
  const cards = page.locator('[data-page^="pages/quorlin/daily"] article').locator('visible=true')
  await type(phone, '请输入工作负责人、作业地点、作业内容', '箱变')
  await page.keyboard.press('Enter')
  await phone.at('pages/quorlin/daily/dailySearch')
  await expect.poll(() => cards.allTextContents()).toHaveLength(1)
  await phone.sees('配电变压器增容改造')
  await type(phone, '请输入工作负责人、作业地点、作业内容', '何平')
  await page.keyboard.press('Enter')
  await phone.sees('环网柜局放检测')

  // One step back leads home although two words were searched, so the second search may not have
  // left an entry of its own in the history.
  await page.goBack()
  await phone.at('pages/comm/home')
  await phone.tap('快捷操作')
  await scan(phone, '信息识别', 'RY:worker4')
  await phone.at('pages/quorlin/daily/infoIdentify')
  await phone.sees('线路通道树障清理')
  expect(await cards.count()).toBe(1)
})

it('a plan that is changed from the list of published ones keeps its days', async () => {
  const phone = await signedIn('director')
  await fromMenu(phone, '作业计划编制', 'pages/quorlin/daily/dailyPlanning')
  await phone.tap('已发布')
  await changePlan(phone, '更换跌落式熔断器，装设接地线两组', '编辑作业')
  await type(phone, '请输入作业内容', '更换避雷器')
  await phone.tap('提交')
  await phone.sees('保存成功')
  const { days } = await state<{ days: Day[] }>('fieldwork')
  const { parentId } = await dayOf('更换避雷器')
  // The parent is found through the new content, and all four days must still belong to it.
  expect(days.filter(day => day.parentId === parentId)).toHaveLength(4)
})
