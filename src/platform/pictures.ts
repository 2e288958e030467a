import { readAsBase64 } from './files';

/** What a picture may take as it is, in characters of its address. */
const longestUnchanged = 300_000;

/**
 * A picture as a data address, made so small that no side is longer than some pixels. Fails when the file is no picture.
 * Large ones are decoded and encoded beside the page, which goes on meanwhile.
 */
export async function downscaleImage(file: File, longestSide: number): Promise<string> {
  if (file.type === 'image/svg+xml') {
    const unchanged = await addressOf(file);
    await loadPicture(unchanged);
    return unchanged;
  }
  const picture = await createImageBitmap(file);
  const size = fittedSize(picture, longestSide);
  // Pickers on phones may not tell what a file is.
  if (size.width === picture.width && size.height === picture.height && file.type.startsWith('image/')) {
    const unchanged = await addressOf(file);
    if (unchanged.length < longestUnchanged) return unchanged;
  }
  const smaller = await redrawnPicture(picture, size, file.type === 'image/jpeg' ? 'image/jpeg' : 'image/png');
  picture.close();
  return smaller;
}

interface Size {
  width: number;
  height: number;
}

/** The size in the same proportions whose longer side is at most as long as given; each side keeps a pixel. */
export function fittedSize({ width, height }: Size, longestSide: number): Size {
  const scale = Math.min(1, longestSide / Math.max(width, height));
  const scaled = (side: number) => Math.max(1, Math.round(side * scale));
  return { width: scaled(width), height: scaled(height) };
}

/** The picture at an address. Fails when there is none that can be drawn. */
export async function loadPicture(address: string): Promise<HTMLImageElement> {
  const picture = new Image();
  picture.src = address;
  await picture.decode();
  return picture;
}

/** A picture drawn anew in some size, as a data address. */
export async function redrawnPicture(
  picture: CanvasImageSource,
  size: Size,
  type: 'image/png' | 'image/jpeg',
): Promise<string> {
  const canvas = Object.assign(document.createElement('canvas'), size);
  const pen = canvas.getContext('2d')!;
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(picture, 0, 0, size.width, size.height);
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, 0.85));
  if (!blob) throw new Error('The picture could not be drawn.');
  return addressOf(blob);
}

async function addressOf(blob: Blob): Promise<string> {
  return `data:${blob.type};base64,${await readAsBase64(blob)}`;
}
