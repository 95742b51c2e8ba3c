import { readonly, ref } from 'vue'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { usePage } from '@/platform/pages'

/** Whether the phone is without a network, as long as the page is there. */
export function useOffline() {
  const offline = ref(getNetStateIsOffline_sync())
  usePage().on('onNetworkStatusChange', connected => (offline.value = !connected))
  return readonly(offline)
}
