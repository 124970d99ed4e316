import {
  AmbientLight,
  AxesHelper,
  BufferGeometry,
  Color,
  DirectionalLight,
  Group,
  InstancedMesh,
  Line,
  LineBasicMaterial,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  SphereGeometry,
  Vector3,
  WebGLRenderer,
} from 'three'
import { OrbitControls } from 'three/addons/controls/OrbitControls.js'
import type { Frame } from '@/store/records/packing'
import { SETTINGS } from './packing'

/** Distance between the walls and the space that the simulation fills with stones. */
const WALL_GAP = 0.25
const { boxX, boxY, boxZ } = SETTINGS
/** Size of the box, including the gaps. */
const [X, Y, Z] = [boxX + 2 * WALL_GAP, boxY + 2 * WALL_GAP, boxZ + 2 * WALL_GAP]

/** Colors of the stones. Each applies up to a diameter. */
const SIZE_COLORS: readonly (readonly [maxDiameter: number, color: string])[] = [
  [1, '#E53935'],
  [1.2, '#5E35B1'],
  [1.4, '#1E88E5'],
  [1.6, '#43A047'],
  [1.8, '#FDD835'],
  [2, '#F4511E'],
  [2.2, '#795548'],
  [2.4, '#222222'],
  [Infinity, '#E53935'],
]

/** Draws the box with its stones. The user can rotate it. */
export class PackingScene {
  private readonly renderer = new WebGLRenderer({ antialias: true })
  private readonly scene = new Scene()
  private readonly camera = new PerspectiveCamera(100, 1, 0.1, 500)
  private readonly controls = new OrbitControls(this.camera, this.renderer.domElement)
  private readonly resizeObserver = new ResizeObserver(() => this.fit())
  private readonly box = createBox()
  private readonly balls: InstancedMesh
  /** Whether the scene has changed since it was last drawn. */
  private isStale = true

  constructor(
    private readonly container: HTMLElement,
    radii: readonly number[],
    /** Called before each repaint of the display, with the seconds since the last one. */
    onFrame: (seconds: number) => void,
  ) {
    this.balls = createBalls(radii)
    const sun = new DirectionalLight('white', 2)
    sun.position.set(0, 500, 0)
    this.scene.add(this.box, this.balls, sun, new AmbientLight('white', 1.6), new AxesHelper(270))

    this.camera.position.set(1.3 * boxX, 1.4 * boxY, 1.2 * boxZ)
    this.controls.enablePan = false
    this.controls.maxDistance = 200
    this.controls.update()
    this.controls.addEventListener('change', () => (this.isStale = true))

    const { domElement } = this.renderer
    this.renderer.setClearColor('#B9D3FF')
    this.renderer.setPixelRatio(Math.min(devicePixelRatio, 2))
    // Phones may discard the picture while another app is in the foreground.
    domElement.addEventListener('webglcontextrestored', () => (this.isStale = true))
    container.append(domElement)
    this.resizeObserver.observe(container)
    this.fit()

    let lastTime = performance.now()
    this.renderer.setAnimationLoop((now) => {
      onFrame(Math.max(now - lastTime, 0) / 1000)
      lastTime = now
    })
  }

  /** Moves the stones to their positions in the frame. */
  showFrame(frame: Frame): void {
    const { array } = this.balls.instanceMatrix
    for (let at = 0; at < this.balls.count; at += 1) {
      const [width, depth, height] = frame[at] ?? [0, 0, 0]
      // The last column of a matrix holds the position.
      array.set([width, height, depth], at * 16 + 12)
    }
    this.balls.instanceMatrix.needsUpdate = true
    this.isStale = true
  }

  /** Centers the box on this point. `width` and `depth` are coordinates, as in `Position`. */
  moveBox({ width, depth }: { width: number; depth: number }): void {
    this.box.position.set(width - boxX / 2 - WALL_GAP, -WALL_GAP, depth - boxZ / 2 - WALL_GAP)
    this.isStale = true
  }

  draw(): void {
    if (!this.isStale) return
    this.renderer.render(this.scene, this.camera)
    this.isStale = false
  }

  dispose(): void {
    this.renderer.setAnimationLoop(null)
    this.resizeObserver.disconnect()
    this.controls.dispose()
    this.balls.dispose()
    this.renderer.dispose()
    // Browsers allow only a few WebGL contexts at a time.
    this.renderer.forceContextLoss()
    this.renderer.domElement.remove()
  }

  private fit(): void {
    const { clientWidth, clientHeight } = this.container
    this.camera.aspect = clientWidth / Math.max(clientHeight, 1)
    this.camera.updateProjectionMatrix()
    this.renderer.setSize(clientWidth, clientHeight)
    this.isStale = true
  }
}

function createBalls(radii: readonly number[]): InstancedMesh {
  const balls = new InstancedMesh(new SphereGeometry(1, 8, 6), new MeshLambertMaterial(), radii.length)
  radii.forEach((radius, index) => {
    const color = SIZE_COLORS.find(([maxDiameter]) => 2 * radius <= maxDiameter)?.[1]
    balls.setMatrixAt(index, new Matrix4().makeScale(radius, radius, radius))
    balls.setColorAt(index, new Color(color))
  })
  balls.frustumCulled = false
  return balls
}

function createBox(): Group {
  const box = new Group()
  const plane = (width: number, height: number, opacity: number, transform: (mesh: Mesh) => void) => {
    const material = new MeshBasicMaterial({ color: 'white', opacity, transparent: true, depthWrite: false })
    const mesh = new Mesh(new PlaneGeometry(width, height), material)
    transform(mesh)
    box.add(mesh)
  }
  // Walls are visible only from inside, so that they never hide the stones.
  plane(X, Y, 0.5, (wall) => wall.position.set(X / 2, Y / 2, 0))
  plane(X, Y, 0.5, (wall) => wall.rotateY(Math.PI).position.set(X / 2, Y / 2, Z))
  plane(Z, Y, 0.5, (wall) => wall.rotateY(Math.PI / 2).position.set(0, Y / 2, Z / 2))
  plane(Z, Y, 0.5, (wall) => wall.rotateY(-Math.PI / 2).position.set(X, Y / 2, Z / 2))
  plane(X, Z, 0.8, (bottom) => bottom.rotateX(-Math.PI / 2).position.set(X / 2, 0, Z / 2))

  const color = new Color().setHSL(Math.random(), 0.7, 0.35)
  box.add(new Line(new BufferGeometry().setFromPoints(EDGES), new LineBasicMaterial({ color: color })))
  box.position.set(-WALL_GAP, -WALL_GAP, -WALL_GAP)
  return box
}

/** A single line along all edges of the box. */
const EDGES = [
  [0, 0, Z],
  [X, 0, Z],
  [X, 0, 0],
  [0, 0, 0],
  [0, 0, Z],
  [0, Y, Z],
  [X, Y, Z],
  [X, 0, Z],
  [X, 0, 0],
  [X, Y, 0],
  [X, Y, Z],
  [0, Y, Z],
  [0, Y, 0],
  [0, 0, 0],
  [X, 0, 0],
  [X, Y, 0],
  [0, Y, 0],
].map(([width, height, depth]) => new Vector3(width, height, depth))
