import { pagesIn } from '../../entry'

export default pagesIn('pages/into/appliances', {
  appliancesList: { buttons: ['新建'] },
  'appliancesStore/appliances-form': {},
  'appliancesStore/appliances-detail': {},
  'appliancesStore/new-appliances': {},
  'appliancesStore/appliances-storeinfo': {},
})
