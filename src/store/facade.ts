import type { StoreDefinition } from 'pinia'
import { toRaw } from 'vue'
import { useAppStore } from './modules/app'
import type { useBossStore } from './modules/boss'
import { useCarStore } from './modules/car'
import { useChatStore } from './modules/chat'
import { useCodereferStore } from './modules/coderefer'
import type { useCommentStore } from './modules/comment'
import type { useContractStore } from './modules/contract'
import type { useCustomerStore } from './modules/customer'
import { useDriverStore } from './modules/driver'
import { useDriverauxiliaryStore } from './modules/driverauxiliary'
import type { useEquipmentStore } from './modules/equipment'
import { useFeatureStore } from './modules/feature'
import { useFileStore } from './modules/file'
import { useGradeStore } from './modules/grade'
import type { useLabStore } from './modules/lab'
import { useLocationStore } from './modules/location'
import { useLoginStore } from './modules/login'
import { useMaterialdriverStore } from './modules/materialdriver'
import { useMessageStore } from './modules/message'
import { useOrderStore } from './modules/order'
import { useParamStore } from './modules/param'
import type { usePdfStore } from './modules/pdf'
import type { usePipeStore } from './modules/pipe'
import { useProjectStore } from './modules/project'
import type { usePumpStore } from './modules/pump'
import type { usePurchaseStore } from './modules/purchase'
import { useQrcodeStore } from './modules/qrcode'
import { useReconciliationStore } from './modules/reconciliation'
import type { useRegisterStore } from './modules/register'
import { useRightStore } from './modules/right'
import { useRmcmanufacturerStore } from './modules/rmcmanufacturer'
import { useRmcplantsStore } from './modules/rmcplants'
import type { useSaleorderStore } from './modules/saleorder'
import { useSpeechStore } from './modules/speech'
import type { useStatiscustomerStore } from './modules/statiscustomer'
import type { useStatisschedulerStore } from './modules/statisscheduler'
import type { useStatiswaybillStore } from './modules/statiswaybill'
import { useTaskplanStore } from './modules/taskplan'
import type { useTinodeStore } from './modules/tinodeStore'
import { useUpdateStore } from './modules/update'
import { useUserStore } from './modules/user'
import type { useWarehouseStore } from './modules/warehouse'
import { useWaybillStore } from './modules/waybill'

/**
 * The modules whose getters and actions can be used directly through `AppBus.vm`. The name of a getter or an action must
 * not occur in another of these modules, not even as a state property. Looking up a member also creates all modules
 * before the one that contains it, so those that every session needs come first. Modules that few roles need are
 * missing. They load with their screens.
 */
const facadeModules = [
  useAppStore,
  useLoginStore,
  useMessageStore,
  useCodereferStore,
  useParamStore,
  useFileStore,
  useUpdateStore,
  useSpeechStore,
  useOrderStore,
  useProjectStore,
  useWaybillStore,
  useCarStore,
  useDriverStore,
  useChatStore,
  useRmcmanufacturerStore,
  useRmcplantsStore,
  useFeatureStore,
  useGradeStore,
  useUserStore,
  useRightStore,
  useTaskplanStore,
  useLocationStore,
  useMaterialdriverStore,
  useReconciliationStore,
  useDriverauxiliaryStore,
  useQrcodeStore,
] as const

/**
 * All modules of the store, including those that load with their screens. The type check requires an entry in
 * `e2e/userActions.ts` for each of their actions that changes data.
 */
export type StoreModule =
  | (typeof facadeModules)[number]
  | typeof useBossStore
  | typeof useCommentStore
  | typeof useContractStore
  | typeof useCustomerStore
  | typeof useEquipmentStore
  | typeof useLabStore
  | typeof usePdfStore
  | typeof usePipeStore
  | typeof usePumpStore
  | typeof usePurchaseStore
  | typeof useRegisterStore
  | typeof useSaleorderStore
  | typeof useStatiscustomerStore
  | typeof useStatisschedulerStore
  | typeof useStatiswaybillStore
  | typeof useTinodeStore
  | typeof useWarehouseStore

type Intersect<U> = (U extends unknown ? (u: U) => void : never) extends (i: infer I) => void ? I : never
type Members<M> =
  M extends StoreDefinition<string, object, infer Getters, infer Actions>
    ? { [K in keyof Getters]: () => Getters[K] extends (...a: never[]) => infer V ? V : never } & Actions
    : never

/** The members of `facadeModules`: getters as functions without arguments, and actions. */
export type StoreFacade = Intersect<Members<(typeof facadeModules)[number]>>

/** Creates an object with the members of `facadeModules`. No module is created before a member is looked up. */
export function createFacade(): StoreFacade {
  return new Proxy({} as StoreFacade, {
    has: (target, name) => name in target || storeOf(name) !== undefined,
    get(target, name) {
      if (name in target) return Reflect.get(target, name)
      const store = storeOf(name)
      if (!store) return undefined
      const member = toRaw(store)[name]
      return typeof member === 'function' ? member.bind(store) : () => store[name]
    },
  })
}

function storeOf(name: string | symbol): Record<string | symbol, unknown> | undefined {
  for (const useStore of facadeModules) {
    const store = useStore()
    if (name in store) return store as unknown as Record<string | symbol, unknown>
  }
  return undefined
}
