import { done, failed, type Result } from '@/common/result'
import { openLink } from '@/platform/apps'
import { platformName } from '@/platform/environment'
import { abortPackage, downloadPackage } from '@/platform/packages'
import { settings } from '@/settings'

/** What is smaller is an error page, not a package. */
const least = 1_048_576

/** Packages come over HTTPS from the configured hosts; a sandbox without hosts serves its own. */
export function isTrustedPackage(url: string, hosts = settings.packageHosts): boolean {
  if (!hosts.length) return url.startsWith('/') && !url.startsWith('//')
  try {
    const { protocol, hostname } = new URL(url)
    return protocol === 'https:' && hosts.includes(hostname)
  } catch {
    return false
  }
}

const untrusted = () => failed('refused', '更新地址不受信任，请联系管理员')

/** Leaves it to the system's browser to fetch the package, or to the app's page in its store. */
export async function openPackage(url: string): Promise<Result> {
  if (platformName() === 'android' && !isTrustedPackage(url)) return untrusted()
  const opened = await openLink(new URL(url, window.location.href).href)
  return opened ? done() : failed('refused', '无法打开下载页面，请联系管理员')
}

/** Fetches a package and tells the percentage on the way. Gives the place where it lies. */
export async function fetchPackage(
  url: string,
  onProgress: (percentage: number) => void = () => undefined,
): Promise<Result<string>> {
  if (!isTrustedPackage(url)) return untrusted()
  let tooSmall = ''
  const path = await downloadPackage(url, ({ received, total }) => {
    if (total > 0 && total < least) {
      tooSmall ||= `获取文件失败，文件大小${(total / least).toFixed(2)}M`
      void abortPackage()
    } else if (total > 0) onProgress(Math.round((received / total) * 100))
  })
  if (tooSmall) return failed('refused', tooSmall)
  return path ? { success: true, data: path } : failed('unanswered', '安装包下载失败，请检查网络后重试')
}
