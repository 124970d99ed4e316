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

/** Returns the latest readings of the phone's sensors. They stay undefined on a device without sensors. */
export function useSensors(): { motion: ShallowRef<Motion | undefined>; compass: ShallowRef<Compass | undefined> } {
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
  return { motion, compass }
}
