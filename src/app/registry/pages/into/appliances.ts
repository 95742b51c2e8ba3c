/*
 * Registers the pages for borrowing slips: list, creation, detail, return and storeroom. '新建' is
 * among the names `buttonsOf` turns into a thumb button.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/appliances', {
  appliancesList: { title: '领用单', buttons: ['新建'], example: '' },
  'appliancesStore/appliances-form': { title: '领用单归还', example: 'item=LY1' },
  'appliancesStore/appliances-detail': { title: '领用单详情', example: 'item=LY2' },
  'appliancesStore/new-appliances': { title: '新建领用单', example: '' },
  'appliancesStore/appliances-storeinfo': {
    title: '库房信息',
    example: 'id=KF0001&status=0&location=112.105,28.197',
  },
})
