import type { Method } from '@/common/httpServiceZQ'

// The education portal has a service of its own. Its pages bring the function that asks it.

type Send = (
  path: string,
  data: object,
  method: Method,
  headers: Record<string, string>,
  done?: () => void,
) => unknown

/**
 * Name, path, method and form of each operation. "data" travels in the body of a POST and in the query of a GET; "code"
 * ends the path and "code, -" leaves an argument out after it; "-" brings nothing.
 */
const table = `
addLikes ajJyResourcesLikes/addLikes POST data
usaddLikes ajJyResourcesLikes/cancelLikes?resourcesCode= GET code,-
selectLikesNum /ajJyResourcesLikes/selectLikesNum?resourcesCode= GET code,-
advicesaveOrUpdate ajJyResourcesAdvice/saveOrUpdate POST data
ajJyResourcesSearch ajJyResourcesSearch/saveOrUpdate POST data
selectTop ajJyResourcesSearch/selectTop POST data
collectList ajJyResources/collect POST data
collectSave AjJyResourceCollect/saveOrUpdate POST data
uscollectSave AjJyResourceCollect/delete?resourcesCode= GET code,-
mySaveOrUpdate ajJyResourcesEvaluate/saveOrUpdate POST data
myXian ajJyResources/suggestion POST data
nuanRenXin ajJyResources/nuanRenXin POST data
searchRecord ajJyResources/searchRecord POST data
selectLearningList ajJyResources/selectLearningList POST data
selectResourceTotal ajJyResources/selectResourceTotal GET data
selectSearchList ajJyResources/selectSearchList POST data
selectSearchStatics ajJyResources/selectSearchStatics POST data
getDetailInfo ajJyHomePage/getDetailInfo?resourcesCode= GET code,-
getDetailInfoComment ajJyHomePage/getDetailInfoComment POST data
huoXinZhi ajJyHomePage/huoXinZhi POST data
mingGuiJu ajJyHomePage/mingGuiJu POST data
shouChuXin ajJyHomePage/shouChuXin POST data
zhiJingWei ajJyHomePage/zhiJingWei POST data
xueJiNeng ajJyHomePage/xueJiNeng POST data
zhanFengCai ajJyHomePage/zhanFengCai POST data
todayInHistory ajJyHomePage/todayInHistory POST data
recommendedReading ajJyHomePage/recommendedReading POST data
resourceVisits ajJyHomePage/resourceVisits POST data
querySpecialColumnBySystemId ajJyHomePage/yanruUnitData?unitId= GET code
queryUnitDataNumber department/getUnitList GET data
saveClickRecord AjJyClickRecord/saveClickRecord POST data
saveResourcesClickRecord AjJyClickRecord/saveResourcesClickRecord POST data
saveLearningRecord AjJyLearningRecord/saveOrUpdate POST data
getBase64ForResources ajJyFile/getBase64ForResourcesById POST data
downloadFile safeHome/getBase64 GET data
getAllDictList common/getAllDictList?codeId= GET code
getDictByCodes common/getDictByCodes POST data
selectList noticeFile/selectList POST data
selectNew noticeFile/selectNew?category=02 GET -`

type Operation = (...given: unknown[]) => unknown

/** The portal's operations over its own request function. The last argument is called when a request has ended. */
export const portalOperations = (send: Send): Record<string, Operation> =>
  Object.fromEntries(
    table
      .trim()
      .split('\n')
      .map(line => {
        const [name = '', path = '', method = '', form = ''] = line.split(' ')
        const operation: Operation = (...given) => {
          const done = given[form.split(',').length] as (() => void) | undefined
          const [first] = given
          const headers = { 'content-type': 'application/json' }
          return form === 'data'
            ? send(path, (first as object | undefined) ?? {}, method as Method, headers, done)
            : send(form === '-' ? path : `${path}${String(first)}`, {}, method as Method, headers, done)
        }
        return [name, operation]
      }),
  )
