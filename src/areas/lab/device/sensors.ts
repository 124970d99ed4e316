import { onBeforeUnmount, onMounted, shallowRef, type ShallowRef } from 'vue'

interface Motion {
  x: number
  y: number
  z: number
}

interface Compass {
  magneticHeading: number
  trueHeading: number
  headingAccuracy: number
}

/** Safari has its own properties for the compass heading. */
type Orientation = DeviceOrientationEvent & { webkitCompassHeading?: number; webkitCompassAccuracy?: number }

/** Only Safari on iPhones has this function. */
type MotionEvents = typeof DeviceMotionEvent & { requestPermission?: () => Promise<unknown> }

interface Sensors {
  /** The latest readings. They stay undefined on a device without sensors. */
  motion: ShallowRef<Motion | undefined>
  compass: ShallowRef<Compass | undefined>
  /** Asks the user for access to the sensors. iPhones require this, and accept it only after a tap. */
  requestAccess?: () => Promise<unknown>
}

/** Reads the phone's sensors while the screen is open. */
export function useSensors(): Sensors {
  const motion = shallowRef<Motion>()
  const compass = shallowRef<Compass>()

  function onMotion({ accelerationIncludingGravity: reading }: DeviceMotionEvent): void {
    if (reading?.x != null) motion.value = { x: reading.x, y: reading.y ?? 0, z: reading.z ?? 0 }
  }
  function onOrientation(event: Event): void {
    const { alpha, webkitCompassHeading, webkitCompassAccuracy = 0 } = event as Orientation
    const heading = webkitCompassHeading ?? (alpha === null ? undefined : (360 - alpha) % 360)
    if (heading === undefined) return
    // Browsers report only one heading.
    compass.value = { magneticHeading: heading, trueHeading: heading, headingAccuracy: webkitCompassAccuracy }
  }

  const orientationEvent = 'ondeviceorientationabsolute' in window ? 'deviceorientationabsolute' : 'deviceorientation'
  onMounted(() => {
    window.addEventListener('devicemotion', onMotion)
    window.addEventListener(orientationEvent, onOrientation)
  })
  onBeforeUnmount(() => {
    window.removeEventListener('devicemotion', onMotion)
    window.removeEventListener(orientationEvent, onOrientation)
  })

  // This permission includes the compass.
  const motionEvents = window.DeviceMotionEvent as MotionEvents | undefined
  return { motion, compass, requestAccess: motionEvents?.requestPermission?.bind(motionEvents) }
}
