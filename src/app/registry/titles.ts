/** Titles by path; a page that is not named here shows the app's name until it sets its own. */
export const titles: Record<string, string> = {
  'pages/comm/index': '登录',
  'pages/quorlin/myBusiness_zq_tab': '我的待办',
  'pages/quorlin/allMenu_tab_zq': '工作台',
  'pages/comm/h5Camera': '',
  'pages/comm/cameraPage': '',
  'pages/comm/trajectory': '轨迹查询',
  'pages/comm/trajectoryUser': '轨迹查询',
  'components/showDistance/distanceMap': '地图展示',
  'pages/comm/gbplayer': '视频查看',
  'pages/quorlin/locationKV': '',
  'pages/into/wmq/listMan/outsourceStateDetail/outsourceStateDetail': '',
  'pages/into/wmq/applianceDetail/report/reportList': '试验报告',
  'pages/into/wmq/applianceDetail/report/reportDetail': '试验报告',
  'pages/comm/webView': '服务协议',
}
