import { sleep } from '#/base/sleep';

/** How long to wait for a photo in full resolution. Some phones never return one. */
const PHOTO_MS = 3000;

/** Photos must be smaller. Some pages refuse pictures above 1000 KB, and today's cameras make larger ones. */
const MOST_BYTES = 1_000_000;

/** The maximum width and height in pixels. A phone may have too little memory for larger pictures. */
const LONGEST_SIDE = 4000;

/**
 * Takes a photo with the camera whose picture `video` shows. Returns an upright JPEG of less than 1 MB. `turns` is the
 * number of quarter turns that make the picture upright, clockwise.
 */
export async function takePhoto(video: HTMLVideoElement, turns: number): Promise<Uint8Array> {
  const photo = await Promise.race([fullPhoto(video), sleep(PHOTO_MS)]).catch(() => undefined);
  return compress(photo ?? video, turns);
}

/**
 * Takes a photo in the full resolution of the lens, without flash. A video has a lower resolution. Rejects if the web
 * view can't do this, or wouldn't turn the photo upright.
 */
async function fullPhoto(video: HTMLVideoElement): Promise<HTMLImageElement> {
  if (!CSS.supports('image-orientation', 'from-image')) throw new Error('ignores the orientation'); // before Chromium 81
  const [camera] = (video.srcObject as MediaStream).getVideoTracks();
  const capture = new ImageCapture(camera!);
  const { imageWidth, imageHeight, fillLightMode } = await capture.getPhotoCapabilities();
  const photo = await capture.takePhoto({
    imageWidth: imageWidth?.max,
    imageHeight: imageHeight?.max,
    fillLightMode: fillLightMode?.includes('off') ? 'off' : undefined,
  });
  const image = new Image();
  image.src = URL.createObjectURL(photo);
  await image.decode().finally(() => URL.revokeObjectURL(image.src));
  return image;
}

/** Makes the picture smaller only if a lower quality isn't enough: small print stays more readable this way. */
async function compress(picture: HTMLImageElement | HTMLVideoElement, turns: number): Promise<Uint8Array> {
  const [width, height] =
    'videoWidth' in picture
      ? [picture.videoWidth, picture.videoHeight]
      : [picture.naturalWidth, picture.naturalHeight];
  const [shownWidth, shownHeight] = turns % 2 === 0 ? [width, height] : [height, width];
  for (let scale = Math.min(1, LONGEST_SIDE / Math.max(width, height)); ; scale *= 0.8) {
    const canvas = new OffscreenCanvas(shownWidth * scale, shownHeight * scale);
    const pen = canvas.getContext('2d')!;
    pen.translate(canvas.width / 2, canvas.height / 2);
    pen.rotate((turns * Math.PI) / 2);
    pen.scale(scale, scale);
    pen.drawImage(picture, -width / 2, -height / 2);
    for (const quality of [0.8, 0.5]) {
      const file = await canvas.convertToBlob({ type: 'image/jpeg', quality });
      if (file.size < MOST_BYTES) return new Uint8Array(await file.arrayBuffer());
    }
  }
}
