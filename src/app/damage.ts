import { addErrorData } from '@/common/errorLog'
import { hasEnded, withSureEnd } from '@/common/serverDay'
import { change, peek, type Damage, type KeyName } from '@/common/storage'
import { ask } from '@/platform/ui'

/** What a person has written, photographed or sent. All else the servers give again. */
const titles: Partial<Record<KeyName, string>> = {
  lineOff_commitPlans_array: '待上传的作业阶段',
  lineOff_commitDuty_array: '待上传的检查',
  lineOff_commitSupervision_array: '待上传的督导',
  stageDrafts: '未提交的作业照片',
  formDrafts: '未提交的表单',
  watermarkOffLineArray: '随手拍相册',
}
const days = 30

/** Says what could not be read at the start. The damaged files stay for a while, for whoever can help. */
export async function tellDamage(damages: Damage[]): Promise<void> {
  if (peek('damagedFiles').length)
    await change('damagedFiles', old =>
      old.map(each => withSureEnd(each, days)).filter(each => !hasEnded(each)),
    )
  for (const { name, isRestored } of damages) {
    addErrorData('本地数据损坏', `${name} ${isRestored ? '已从备份恢复' : '备份也无法读取'}`)
    const title = titles[name]
    if (!title) continue
    const outcome = isRestored
      ? '已从备份恢复，请核对'
      : '部分内容无法读取。损坏的文件和照片已保留，请联系运维人员'
    await ask({
      content: `手机上“${title}”的数据已损坏，${outcome}`,
      confirmText: '知道了',
      showCancel: false,
    })
  }
}
