import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { Settings } from '@/config/settings'
import { importMaps } from '..'

const service = { map: vi.fn(), avoided: vi.fn(), search: vi.fn() }
const at = (lng: number, lat: number) => ({ getLng: () => lng, getLat: () => lat })

beforeEach(() => {
  const { webMap } = Settings
  Object.assign(Settings, { webMap: { key: 'k', securityCode: 's', scriptAddress: 'https://maps.example' } })
  onTestFinished(() => void Object.assign(Settings, { webMap }))
  // The page runs no scripts here: the test plays the map service.
  const append = vi.spyOn(document.body, 'append').mockImplementation(() => undefined)
  onTestFinished(() => append.mockRestore())
})

function lastScript(): HTMLScriptElement {
  return vi.mocked(document.body.append).mock.lastCall?.[0] as HTMLScriptElement
}

it('loads the map service once, tells when it is out of reach, and plans routes for trucks', async () => {
  const open = async () => (await importMaps())(document.createElement('div'), { center: [120.2, 30.2], zoom: 16 })

  const failed = open()
  await vi.waitFor(() => expect(lastScript()).toBeDefined())
  lastScript().dispatchEvent(new Event('error'))
  await expect(failed).rejects.toThrow('out of reach')

  const opened = Promise.all([open(), open()])
  await vi.waitFor(() => expect(document.body.append).toHaveBeenCalledTimes(2))
  expect(lastScript().src).toBe(
    'https://maps.example/maps?v=1.4.10&key=k&plugin=AMap.Driving%2CAMap.TruckDriving%2CAMap.Autocomplete' +
      '%2CAMap.PlaceSearch%2CAMap.Geocoder%2CAMap.DragRoute&callback=onAMapLoad',
  )
  vi.stubGlobal('AMap', {
    Map: service.map,
    DrivingPolicy: { LEAST_FEE: 1 },
    Driving: class {
      setAvoidRoad = service.avoided
      search = service.search
    },
  })
  onTestFinished(() => void vi.unstubAllGlobals())
  ;(window as unknown as { onAMapLoad: () => void }).onAMapLoad()
  const [map] = await opened
  expect(document.body.append).toHaveBeenCalledTimes(2)

  service.search.mockImplementationOnce((_from, _to, _options, done) =>
    done('complete', { routes: [{ steps: [{ path: [at(1, 2)] }, { path: [at(3, 4), at(5, 6)] }] }] }),
  )
  const through = [[3, 4]] as [number, number][]
  expect(await map.findRoute([1, 2], [5, 6], through)).toEqual({
    points: [
      [1, 2],
      [3, 4],
      [5, 6],
    ],
    onRoads: true,
  })
  expect(service.search).toHaveBeenCalledWith([1, 2], [5, 6], { waypoints: through }, expect.anything())
  expect(service.avoided).toHaveBeenCalledWith('德胜快速路')

  service.search.mockImplementationOnce((_from, _to, _options, done) => done('no_data', 'NO_ROUTE'))
  expect(await map.findRoute([1, 2], [5, 6])).toBeNull()
})
