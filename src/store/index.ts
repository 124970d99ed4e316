import { createPinia, defineStore, type Pinia, type StoreDefinition } from 'pinia'
import { useAppStore } from './modules/app'
import { useChatStore } from './modules/chat'
import { useCodereferStore } from './modules/coderefer'
import { useFeatureStore } from './modules/feature'
import { useFileStore } from './modules/file'
import { useGradeStore } from './modules/grade'
import { useLoginStore } from './modules/login'
import { useMessageStore } from './modules/message'
import { useParamStore } from './modules/param'
import { useRegisterStore } from './modules/register'
import { useRightStore } from './modules/right'
import { useRmcmanufacturerStore } from './modules/rmcmanufacturer'
import { useRmcplantsStore } from './modules/rmcplants'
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
  'comment',
  'contract',
  'customer',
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
  'order',
  useParamStore,
  'project',
  'pump',
  'pipe',
  'purchase',
  'reconciliation',
  useRegisterStore,
  useRightStore,
  useRmcmanufacturerStore,
  useRmcplantsStore,
  'saleorder',
  'statis',
  'statiscustomer',
  'statisdriver',
  'statisscheduler',
  'statisseniormanager',
  'statiswaybill',
  'taskplan',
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
