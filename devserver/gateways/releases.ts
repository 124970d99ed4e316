import { GatewayError, route, type Route, type SignedInCall } from '../route'

export const releases: Route[] = [
  route('GET', 'CHECK_VER_URL', (call) => getLatestRelease(call, 'android')),
  route('GET', 'CHECK_IOSVER_URL', (call) => getLatestRelease(call, 'ios')),
]

function getLatestRelease({ world }: SignedInCall, platform: string): object {
  const release = world.releases.find(platform)
  if (!release) throw new GatewayError('not found')
  return { data: release, status: 200 }
}
