/*
 * Holds the help texts that need no server, as small pieces of HTML keyed by page. The tables are
 * built once when the module loads, so the settings they use must be ready by then. showHelp looks
 * in the built-in table first and in the offline table second; having a key in the built-in table
 * is also what makes a page skip the server by default. Links may carry the marker [[TKN]], which
 * helpAddress fills in.
 */
import { settings } from '@/settings'

/**
 * Numbers the texts from 1 and joins them with line breaks: two texts a and b become 1. a<br>2. b.
 * The texts go in as HTML, unescaped.
 */
const lines = (...texts: string[]) => texts.map((text, at) => `${at + 1}. ${text}`).join('<br>')

const offlineLists = lines(
  '“离线数据”列出可以在没有网络时处理的作业、检查和督导。',
  '“待上传记录”列出已保存在手机、等待上传的记录，联网后会自动上传，也可以手动提交。',
  '“上传记录”列出每次上传的结果，只保存在本手机。',
)

/** Help that the app gives by itself. */
export const builtInHelp: Record<string, string> = {
  SUB_WD_DETAIL: lines(
    '注册后先完善个人信息：照片、专业、工种和保险。',
    '在培训小程序中通过安全准入考试，通过后进入自由池。',
    '申请加入作业队伍，由队伍负责人和所在单位安全员审核。',
    '审核通过进入工作池后，即可参加作业。',
  ),
  SUB_GRDA_DETAIL:
    lines('主业人员可查看本人的档案、资质和考试记录。', '外协人员可查看本人的档案和所在队伍。') +
    '<br><b><font color="#d6153a">自由池和工作池的外协人员在此加入或变更队伍。</font></b>',
  SUB_MM_MOD: lines(
    '输入新密码，并以当前密码或短信验证码验证，通过后密码即修改。',
    '修改后请使用新密码登录。',
  ),
  SUB_GRXX_BIND: lines('可修改绑定的手机号并绑定身份证号。', '身份证号绑定后不能在此更改，请联系运维人员。'),
  SUB_ZXGX_DETAIL: lines(
    '将二维码分享给他人，即可下载本应用。',
    '显示“已是最新版本”时无需更新；出现红色提示时点击即可在线更新。',
  ),
  SUB_GRDA_DW_ADD: lines('完善个人信息后可申请加入作业队伍。', '申请由队伍负责人审核。'),
  SUB_GRXX_MOD:
    lines(
      '照片、政治面貌和专业为加入队伍的必填项。',
      '照片要求：免冠正面、清晰，不小于320×240像素，人脸占画面40%至60%，JPG或PNG格式，大于20K且小于1M。',
    ) + '<br>SUB_GRXX_MOD',
  SUB_LXSJ_LIST: offlineLists,
  SUB_ZYJH_FZR_MAP: lines('提交开工后到收工前，定时上传负责人的位置。', '开工、作业、收工三个点始终显示。'),
  SUB_DYQX_ADD: lines('低压抢修计划使用预设内容，可快速创建。', '工作地点可通过拍照识别填写。'),
  SUB_DYQX_SCAN: lines('拍照或选择照片，识别“工作地点”后面的文字。'),
}

/** What stands in for the server's text while there is no network. */
export const offlineHelp: Record<string, string> = {
  SUB_BZGK_ADD: lines(
    '班组管控分开工、作业、收工三个阶段，每个阶段上传要求的照片后由负责人提交。',
    '没有网络时点“离线提交”，记录保存在手机，联网后自动上传。',
    '可查看其他日期的作业；开工和作业阶段可撤回后重新提交。',
  ),
  SUB_XCJC_ADD:
    lines(
      '检查类型由检查人所在部门决定。',
      '没有网络时离线提交，联网后自动上传。',
      '有无违章均可形成检查记录。',
    ) +
    (settings.inspectionFilm &&
      `<br><a href="/file-server/downloadFile/${settings.inspectionFilm}?token=[[TKN]]">视频教程</a>`),
  SUB_LDDD_ADD: lines('填写领导要求，上传督导附件。', '发现的违章可一并录入。'),
}
