import dayjs from 'dayjs'
import { platform } from '@/platform'
import { getCurrentPosition } from '@/platform/position'
import { notify } from '@/store/notify'
import { DebugLog } from '@/util/debugLog'

export const CAMERA_UNAVAILABLE = '摄像头无法打开，请检查相机权限后重试'

/** Limits for the longer side of a picture, in pixels. */
export const PHOTO_MAX_SIDE = 2000
export const PHOTO_MAX_SIDE_SMALL = 1000

/** Distance of the position from the sides of a picture, in pixels. */
const TEXT_MARGIN = 20

/**
 * Takes a picture and stamps it with place and time. Resolves to undefined if the user cancels or the camera fails.
 * Only a failure shows an error.
 */
export async function takePhoto(maxSide: number, quality?: number): Promise<string | undefined> {
  // Finding the position takes time indoors, so it runs while the camera is open.
  const placeRequest = findPlace()
  const picture = await platform.camera.take().catch((error: unknown) => {
    DebugLog.log(error)
    notify(CAMERA_UNAVAILABLE)
    return undefined
  })
  return picture && stampPhoto(maxSide, picture, placeRequest, quality)
}

/** Like `takePhoto`, but lets the user choose a picture from the device, and rejects if that fails. */
export async function pickPhoto(maxSide: number, quality?: number): Promise<string | undefined> {
  const picture = await platform.camera.pick()
  return picture && stampPhoto(maxSide, picture, findPlace(), quality)
}

/** Scales a picture down to `maxSide` pixels, writes place and time onto it, and returns it as a JPEG data URL. */
export async function stampPhoto(
  maxSide: number,
  picture: string,
  placeRequest = findPlace(),
  /** From 0 to 1. */
  quality = 1,
): Promise<string> {
  const [place, image] = await Promise.all([placeRequest, readPicture(picture)])
  const { width, height } = scaleDown(image, maxSide)

  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const context = canvas.getContext('2d')
  if (!context) throw new Error('There is nothing to draw on')
  // JPEG has no transparency: transparent areas would turn black.
  context.fillStyle = '#ffffff'
  context.fillRect(0, 0, width, height)
  context.drawImage(image, 0, 0, width, height)
  // The shadow keeps white text readable on a bright background.
  context.shadowColor = '#000000'
  context.shadowOffsetX = context.shadowOffsetY = 2
  context.font = '40px microsoft yahei'
  if (place) {
    // iPhones return up to 15 decimals. A long text starts further to the left, and is condensed if it is still too wide.
    const left = Math.max(TEXT_MARGIN, Math.min(250, width - TEXT_MARGIN - context.measureText(place).width))
    context.fillText(place, left, height - 80, Math.max(width - TEXT_MARGIN - left, 1))
  }
  context.fillText(dayjs().format('YYYY-MM-DD HH:mm'), width - 450, height - 20)
  const stamped = canvas.toDataURL('image/jpeg', quality)
  // A canvas that is too large returns an empty picture.
  if (stamped === 'data:,') throw new Error('The picture cannot be drawn')
  return stamped
}

/** Returns the phone's position as text; undefined if there is none, and in browsers. */
async function findPlace(): Promise<string | undefined> {
  if (platform.device.platform === 'browser') return undefined
  const position = await getCurrentPosition()
  return position && `${position.longitude}|${position.latitude}`
}

/** Loads a picture as cameras return it: a data URL or bare base64 text. */
export function readPicture(picture: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('The picture cannot be read'))
    image.src = picture.includes('data:image') ? picture : `data:image/jpeg;base64,${picture}`
  })
}

/** Returns the size of a picture whose longer side is limited to `maxSide`. Both sides have at least one pixel. */
function scaleDown({ width, height }: HTMLImageElement, maxSide: number): { width: number; height: number } {
  const longest = Math.max(width, height)
  const scaled = (side: number) => Math.max(Math.floor((side * Math.min(longest, maxSide)) / longest), 1)
  return { width: scaled(width), height: scaled(height) }
}
