import { createPinia, defineStore, type Pinia, type StoreDefinition } from 'pinia'
import { useAppStore } from './modules/app'
import { useCarStore } from './modules/car'
import { useChatStore } from './modules/chat'
import { useCodereferStore } from './modules/coderefer'
import { useCommentStore } from './modules/comment'
import { useContractStore } from './modules/contract'
import { useCustomerStore } from './modules/customer'
import { useDriverStore } from './modules/driver'
import { useDriverauxiliaryStore } from './modules/driverauxiliary'
import { useFeatureStore } from './modules/feature'
import { useFileStore } from './modules/file'
import { useGradeStore } from './modules/grade'
import { useLabStore } from './modules/lab'
import { useLocationStore } from './modules/location'
import { useLoginStore } from './modules/login'
import { useMaterialdriverStore } from './modules/materialdriver'
import { useMessageStore } from './modules/message'
import { useOrderStore } from './modules/order'
import { useParamStore } from './modules/param'
import { usePdfStore } from './modules/pdf'
import { useProjectStore } from './modules/project'
import { useQrcodeStore } from './modules/qrcode'
import { useReconciliationStore } from './modules/reconciliation'
import { useRegisterStore } from './modules/register'
import { useRightStore } from './modules/right'
import { useRmcmanufacturerStore } from './modules/rmcmanufacturer'
import { useRmcplantsStore } from './modules/rmcplants'
import { useSaleorderStore } from './modules/saleorder'
import { useStatiscustomerStore } from './modules/statiscustomer'
import { useStatisschedulerStore } from './modules/statisscheduler'
import { useStatiswaybillStore } from './modules/statiswaybill'
import { useTaskplanStore } from './modules/taskplan'
import { useTinodeStore } from './modules/tinodeStore'
import { useUpdateStore } from './modules/update'
import { useUserStore } from './modules/user'
import { useWarehouseStore } from './modules/warehouse'
import { useWaybillStore } from './modules/waybill'
import { trackStores } from './session'

/** Every module of the client in its order; a name alone is a module that holds nothing yet. */
const modules: readonly (string | StoreDefinition)[] = [
  useAppStore,
  'boss',
  useCarStore,
  useChatStore,
  useCommentStore,
  useContractStore,
  useCustomerStore,
  useDriverStore,
  useDriverauxiliaryStore,
  'equipment',
  useFeatureStore,
  useFileStore,
  'homepage',
  useGradeStore,
  useLabStore,
  useLocationStore,
  useLoginStore,
  useMaterialdriverStore,
  useMessageStore,
  useOrderStore,
  useParamStore,
  useProjectStore,
  'pump',
  'pipe',
  'purchase',
  useReconciliationStore,
  useRegisterStore,
  useRightStore,
  useRmcmanufacturerStore,
  useRmcplantsStore,
  useSaleorderStore,
  'statis',
  useStatiscustomerStore,
  'statisdriver',
  useStatisschedulerStore,
  'statisseniormanager',
  useStatiswaybillStore,
  useTaskplanStore,
  useTinodeStore,
  useUpdateStore,
  useUserStore,
  useWaybillStore,
  usePdfStore,
  useCodereferStore,
  useQrcodeStore,
  useWarehouseStore,
]

/** The one store, with all modules in their initial state. */
export function createStateStore(): Pinia {
  const pinia = createPinia()
  trackStores(modules.map((module) => (typeof module === 'string' ? emptyModule(module) : module)(pinia)))
  return pinia
}

function emptyModule(namespace: string): StoreDefinition {
  return defineStore(namespace, { state: () => ({}) })
}
