// The build configuration also imports this file, so its imports need file extensions.
import { serverFamily } from './editionTable.ts'
import { GATEWAY_PREFIXES, type Gateway } from './endpointPaths.ts'
import type { ServerOrigins } from './settings'

/** Returns the base URL of each gateway for an edition. */
export function gatewayBases(editionName: string, origins: ServerOrigins): Record<Gateway, string> {
  const family = serverFamily(editionName)
  const { main, pqe, gateway } = origins[family]
  const { analysis, warehouse } = origins.test
  const separateOrigins: Partial<Record<Gateway, string>> = {
    production: {},
    mid: { boss: origins.production.gateway },
    test: { boss: analysis, learn: analysis, cubeThree: analysis, warehouse },
    dev: {},
  }[family]
  const gatewayOrigins: Partial<Record<Gateway, string>> = { main, pqe, ...separateOrigins }
  const entries = Object.entries(GATEWAY_PREFIXES).map(([name, prefix]) => [
    name,
    (gatewayOrigins[name as Gateway] ?? gateway) + prefix,
  ])
  return Object.fromEntries(entries)
}
