import { createPinia, defineStore, type Pinia, type StoreDefinition } from 'pinia'
import { useAppStore } from './modules/app'
import { useChatStore } from './modules/chat'
import { useCodereferStore } from './modules/coderefer'
import { useCommentStore } from './modules/comment'
import { useContractStore } from './modules/contract'
import { useCustomerStore } from './modules/customer'
import { useFeatureStore } from './modules/feature'
import { useFileStore } from './modules/file'
import { useGradeStore } from './modules/grade'
import { useLoginStore } from './modules/login'
import { useMessageStore } from './modules/message'
import { useOrderStore } from './modules/order'
import { useParamStore } from './modules/param'
import { useProjectStore } from './modules/project'
import { useRegisterStore } from './modules/register'
import { useRightStore } from './modules/right'
import { useRmcmanufacturerStore } from './modules/rmcmanufacturer'
import { useRmcplantsStore } from './modules/rmcplants'
import { useSaleorderStore } from './modules/saleorder'
import { useTaskplanStore } from './modules/taskplan'
import { useTinodeStore } from './modules/tinodeStore'
import { useUpdateStore } from './modules/update'
import { useUserStore } from './modules/user'
import { useWarehouseStore } from './modules/warehouse'
import { trackStores } from './session'

/** Every module of the client in its order; a name alone is a module that holds nothing yet. */
const modules: readonly (string | StoreDefinition)[] = [
  useAppStore,
  'boss',
  'car',
  useChatStore,
  useCommentStore,
  useContractStore,
  useCustomerStore,
  'driver',
  'driverauxiliary',
  'equipment',
  useFeatureStore,
  useFileStore,
  'homepage',
  useGradeStore,
  'lab',
  'location',
  useLoginStore,
  'materialdriver',
  useMessageStore,
  useOrderStore,
  useParamStore,
  useProjectStore,
  'pump',
  'pipe',
  'purchase',
  'reconciliation',
  useRegisterStore,
  useRightStore,
  useRmcmanufacturerStore,
  useRmcplantsStore,
  useSaleorderStore,
  'statis',
  'statiscustomer',
  'statisdriver',
  'statisscheduler',
  'statisseniormanager',
  'statiswaybill',
  useTaskplanStore,
  useTinodeStore,
  useUpdateStore,
  useUserStore,
  'waybill',
  'pdf',
  useCodereferStore,
  'qrcode',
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
