import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'

const service = { avoided: vi.fn(), search: vi.fn(), getAddress: vi.fn(), setMap: vi.fn(), setFitView: vi.fn() }
const toLngLat = (lng: number, lat: number) => ({ getLng: () => lng, getLat: () => lat })

beforeEach(() => {
  vi.clearAllMocks()
  // The test environment doesn't run scripts, so the test simulates the map service.
  const append = vi.spyOn(document.body, 'append').mockImplementation(() => undefined)
  onTestFinished(() => append.mockRestore())
  onTestFinished(() => void vi.unstubAllGlobals())
})

/** Loads the modules again and returns a function that opens a map. */
async function start(version = '1.4.10') {
  vi.resetModules()
  const { Settings } = await import('@/config/settings')
  Object.assign(Settings, { webMap: { key: 'k', securityCode: 's', scriptAddress: 'https://maps.example', version } })
  const createMap = await (await import('..')).importMaps()
  return (element = document.createElement('div')) => createMap(element, { center: [120.2, 30.2], zoom: 16 })
}

function lastScript(): HTMLScriptElement {
  return vi.mocked(document.body.append).mock.lastCall?.[0] as HTMLScriptElement
}

/** Simulates that the service's script has loaded. Returns a function that reports a new size of the map. */
function simulateLoaded(extraClasses: object = {}): () => void {
  const resized = vi.fn()
  vi.stubGlobal('AMap', {
    Map: class {
      on = (event: string, handler: () => void) => void (event === 'resize' && resized.mockImplementation(handler))
      setFitView = service.setFitView
    },
    Polyline: class {
      setMap = service.setMap
    },
    Driving: class {
      setAvoidRoad = service.avoided
      search = service.search
    },
    Geocoder: class {
      getAddress = service.getAddress
    },
    ...extraClasses,
  })
  ;(window as unknown as { onAMapLoad: () => void }).onAMapLoad()
  return resized
}

it('loads the map service once, tries again after a failure, and finds routes', async () => {
  const open = await start()
  const failed = open()
  lastScript().dispatchEvent(new Event('error'))
  await expect(failed).rejects.toThrow('out of reach')

  const opened = Promise.all([open(), open()])
  expect(lastScript().src).toBe(
    'https://maps.example/maps?v=1.4.10&key=k&plugin=AMap.Driving%2CAMap.TruckDriving%2CAMap.Autocomplete' +
      '%2CAMap.PlaceSearch%2CAMap.Geocoder%2CAMap.DragRoute&callback=onAMapLoad',
  )
  simulateLoaded()
  const [map] = await opened
  expect(document.body.append).toHaveBeenCalledTimes(2)

  service.search.mockImplementationOnce((_from, _to, _options, done) =>
    done('complete', { routes: [{ steps: [{ path: [toLngLat(1, 2)] }, { path: [toLngLat(3, 4), toLngLat(5, 6)] }] }] }),
  )
  const waypoints = [[3, 4]] as [number, number][]
  expect(await map.findRoute([1, 2], [5, 6], waypoints)).toEqual({
    points: [
      [1, 2],
      [3, 4],
      [5, 6],
    ],
    onRoads: true,
  })
  expect(service.search).toHaveBeenCalledWith([1, 2], [5, 6], { waypoints }, expect.anything())
  expect(service.avoided).toHaveBeenCalledWith('德胜快速路')

  service.search.mockImplementationOnce((_from, _to, _options, done) => done('no_data', 'NO_ROUTE'))
  expect(await map.findRoute([1, 2], [5, 6])).toBeNull()
})

it('stops waiting for a script after a timeout, but still uses it if it loads late', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const open = await start()
  const timedOut = expect(open()).rejects.toThrow('out of reach')
  await vi.advanceTimersByTimeAsync(30_000)
  await timedOut

  simulateLoaded()
  await open()
  expect(document.body.append).toHaveBeenCalledTimes(1)
})

it('distinguishes a failed search from one that finds nothing', async () => {
  const open = await start()
  const opened = open()
  simulateLoaded()
  const map = await opened
  service.getAddress.mockImplementationOnce((_, done) => done('no_data', {}))
  expect(await map.addressOf([1, 2])).toBe('')
  service.getAddress.mockImplementationOnce((_, done) => done('error', 'OVER_LIMIT'))
  await expect(map.addressOf([1, 2])).rejects.toThrow('OVER_LIMIT')
})

it.each([
  ['1.4.10', 'Autocomplete'],
  ['2.0', 'AutoComplete'],
])('draws lines and suggests places with version %s of the service', async (version, name) => {
  const open = await start(version)
  const opened = open()
  expect(new URL(lastScript().src).searchParams.get('plugin')).toContain(`AMap.${name},`)
  const tips = [
    { name: '湖滨花园', district: '杭州市萧山区', adcode: '330109', address: '市心中路1号', location: toLngLat(1, 2) },
    { name: '湖滨', district: '杭州市上城区', adcode: '330102', address: [], location: '' },
  ]
  type Done = (status: string, result: object) => void
  const Suggestions = class {
    search = (_: string, done: Done) => done('complete', { tips })
  }
  const PlaceSearch = class {
    constructor(private readonly region: { city: string }) {}
    search(name: string, done: Done) {
      const pois = [{ name, address: this.region.city, location: toLngLat(3, 4) }]
      done('complete', { poiList: { pois } })
    }
  }
  simulateLoaded({ [name]: Suggestions, PlaceSearch })
  const map = await opened

  const line = map.addLine({ points: [], line: { color: '', opacity: 1, weight: 1 } })
  expect(service.setMap).toHaveBeenLastCalledWith(expect.anything())
  line.remove()
  expect(service.setMap).toHaveBeenLastCalledWith(null)
  const [place, ambiguousPlace] = await map.suggestPlaces('湖滨')
  expect(place).toMatchObject({ name: '湖滨花园', address: '杭州市萧山区市心中路1号', position: [1, 2] })
  expect(ambiguousPlace).toMatchObject({ name: '湖滨', address: '杭州市上城区', position: undefined })
  // If several places share a name, the suggestion has no position. The places are then searched for in its district.
  const found = ambiguousPlace && (await map.findPlaces(ambiguousPlace))
  expect(found).toEqual([{ name: '湖滨', address: '330102', position: [3, 4] }])
})

it('fits the view again when the service notices the new size of the map', async () => {
  const open = await start()
  const size = { clientWidth: 375, clientHeight: 200 }
  const opened = open(
    Object.defineProperties(document.createElement('div'), {
      clientWidth: { get: () => size.clientWidth },
      clientHeight: { get: () => size.clientHeight },
    }),
  )
  const reportResize = simulateLoaded()
  const map = await opened

  size.clientHeight = 600
  map.fitView()
  reportResize()
  expect(service.setFitView).toHaveBeenCalledTimes(2)
  // Later changes of the size do not fit the view again, because the user may have moved the map.
  size.clientHeight = 580
  reportResize()
  size.clientHeight = 600
  reportResize()
  expect(service.setFitView).toHaveBeenCalledTimes(2)
})
