import { nets, detectSingleFace, tf, TinyFaceDetectorOptions } from '@vladmandic/face-api'
import manifest from '@vladmandic/face-api/model/tiny_face_detector_model-weights_manifest.json'
import modelAddress from '@vladmandic/face-api/model/tiny_face_detector_model.bin?url'

export interface FaceBox {
  x: number
  y: number
  width: number
  height: number
}

/** Loads the model that is bundled with the app, so that face detection sends no pictures to a server. */
export async function loadFaceDetector(): Promise<void> {
  if (nets.tinyFaceDetector.isLoaded) return
  const model = await (await fetch(modelAddress)).arrayBuffer()
  nets.tinyFaceDetector.loadFromWeightMap(tf.io.decodeWeights(model, manifest[0]?.weights as never) as never)
}

/** Returns the position of the face, in pixels of the picture. */
export async function findFace(picture: HTMLVideoElement | HTMLImageElement): Promise<FaceBox | undefined> {
  const options = new TinyFaceDetectorOptions(picture instanceof HTMLVideoElement ? { inputSize: 224 } : {})
  return (await detectSingleFace(picture, options))?.box
}
