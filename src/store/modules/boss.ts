import { defineStore } from 'pinia'
import { ApiEndpoints, type EndpointName } from '@/config/endpoints'
import { request } from '../request'
import type { ApiActionPayload, ApiEnvelope, Value } from '../types'

/** Cubic metres produced and, of one company alone, what is to come in ten thousands of them and of yuan. */
export interface ProduceTotals {
  todayQty: number
  monthQty: number
  yearQty: number
  yearDeliveryQty?: number
  yearSales?: number
  yearRebate?: number
}

/** Volumes by hour, day or month, poured by pump and otherwise. */
export interface ProduceSplit {
  pump: { value: number }[]
  unPump: { value: number }[]
}

/** A company of the group. */
export interface GroupTenant {
  tenant_id: string
  tenant_name: string
}

/** The volumes of one company; a date is an hour, a day or a month. */
export interface TenantSeries {
  tenant_id: string
  value: { date: string; value: number }[]
}

/** What the boss reads. Each figure has its slot, `getBossX`, `setBossX` and `fetchBossX`. */
interface Figures {
  produceAll: ProduceTotals
  produceCount: ProduceSplit
  allTenants: GroupTenant[]
  tenantsProduceAll: ProduceTotals
  tenantsProduceCount: TenantSeries[]
}

const endpoints: Readonly<Record<keyof Figures, EndpointName>> = {
  produceAll: 'BOSS_PRODUCE_ALL',
  produceCount: 'BOSS_PRODUCE_COUNT',
  allTenants: 'BOSS_ALL_TENANTS',
  tenantsProduceAll: 'BOSS_TENANTS_PRODUCE_ALL',
  tenantsProduceCount: 'BOSS_TENANTS_PRODUCE_COUNT',
}

type Slots = { [K in keyof Figures]: Figures[K] | undefined }
type Getters = { [K in keyof Figures as `getBoss${Capitalize<K>}`]: (slots: Slots) => Slots[K] }
type Setters = { [K in keyof Figures as `setBoss${Capitalize<K>}`]: (reply: Value<ApiEnvelope<Figures[K]>>) => void }
type Fetchers = {
  [K in keyof Figures as `fetchBoss${Capitalize<K>}`]: (payload: ApiActionPayload) => Promise<Figures[K]>
}

export const useBossStore = defineStore('boss', {
  state: () => ({
    ...({} as Slots),
    ...Object.fromEntries(Object.keys(endpoints).map((slot) => [slot, undefined])),
    /** The signed-in company heads a group. */
    isGroup: false,
  }),

  getters: {
    getBossIsGroup: (state) => state.isGroup,
    ...members<Getters>('getBoss', (slot) => (slots: Slots) => slots[slot]),
  },

  actions: {
    setIsGroup({ value }: Value<{ data: boolean }>): void {
      this.isGroup = value.data
    },
    async fetchBossIsGroup(payload: ApiActionPayload): Promise<boolean> {
      const { data } = await ask<{ group_id?: string; tenant_id?: string }>(payload, 'BOSS_IS_GROUP')
      this.setIsGroup({ value: { data: data.group_id === data.tenant_id } })
      return this.isGroup
    },
    ...members<Setters>(
      'setBoss',
      (slot) =>
        function (this: Record<string, unknown>, { value }: Value<ApiEnvelope<unknown>>) {
          this[slot] = value.data
        },
    ),
    ...members<Fetchers>(
      'fetchBoss',
      (slot) =>
        async function (this: Record<string, (reply: Value<object>) => void>, payload: ApiActionPayload) {
          const reply = await ask(payload, endpoints[slot])
          this[nameOf('setBoss', slot)]?.({ value: reply })
          return reply.data
        },
    ),
  },
})

function members<M>(prefix: string, make: (slot: keyof Figures) => unknown): M {
  const slots = Object.keys(endpoints) as (keyof Figures)[]
  return Object.fromEntries(slots.map((slot) => [nameOf(prefix, slot), make(slot)])) as M
}

function nameOf(prefix: string, slot: string): string {
  return prefix + slot.charAt(0).toUpperCase() + slot.slice(1)
}

function ask<T>(payload: ApiActionPayload, endpoint: EndpointName): Promise<ApiEnvelope<T>> {
  return request<T>(payload, { url: ApiEndpoints[endpoint], prefix: 'boss:', reads: 'envelope' })
}

/**
 * The companies of a group as the boss's service takes them. It builds its own queries with the quoted form, so an id
 * of any other form is left out.
 */
export function tenantList(tenants: readonly GroupTenant[], form: 'bare' | 'quoted'): string {
  const ids = tenants.map(({ tenant_id }) => String(tenant_id)).filter((id) => /^[\w-]+$/.test(id))
  return ids.map((id) => (form === 'quoted' ? `'${id}'` : id)).join(',')
}
