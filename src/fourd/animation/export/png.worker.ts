/** Packs pictures into PNG images, one after the other. */
self.onmessage = async ({ data: picture }: MessageEvent<ImageBitmap>) => {
  const canvas = new OffscreenCanvas(picture.width, picture.height);
  canvas.getContext('2d', { alpha: false })?.drawImage(picture, 0, 0);
  picture.close();
  const image = await canvas.convertToBlob({ type: 'image/png' }).catch(() => null);
  self.postMessage(image);
};
