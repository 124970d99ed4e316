import { BuildInfo } from './editions'
import { ENDPOINT_PATHS, GATEWAY_PREFIXES, type Gateway } from './endpointPaths'
import { gatewayBases } from './gatewayBases'
import { Settings, type ServerOrigins } from './settings'

export { ENDPOINT_PATHS, GATEWAY_PREFIXES, type Gateway }

type NamesOf<G> = G extends Gateway ? keyof (typeof ENDPOINT_PATHS)[G] : never
export type EndpointName = NamesOf<Gateway> | 'BASE_URL'

/** The URL of every endpoint, for this build's servers. */
export const ApiEndpoints = buildEndpoints(BuildInfo.EDITION_NAME, Settings.origins)

/** Base URL of the packing simulation. Its requests append their paths. */
export const CUBE_THREE_BASE = gatewayBases(BuildInfo.EDITION_NAME, Settings.origins).cubeThree

export function buildEndpoints(editionName: string, origins: ServerOrigins): Readonly<Record<EndpointName, string>> {
  const bases = gatewayBases(editionName, origins)
  const addresses = Object.entries(ENDPOINT_PATHS).flatMap(([gateway, paths]) =>
    Object.entries(paths).map(([name, path]) => [name, bases[gateway as Gateway] + path]),
  )
  return { BASE_URL: bases.main, ...Object.fromEntries(addresses) }
}
