import { readAsBase64 } from './files';

/** What a picture may take as it is, in characters of its address. */
const longestUnchanged = 300_000;

/**
 * A picture as a data address, made so small that no side is longer than some pixels. Fails when the file is no picture.
 * Large ones are decoded and encoded beside the page, which goes on meanwhile.
 */
export async function downscaleImage(file: File, longestSide: number): Promise<string> {
  const address = async (blob: Blob) => `data:${blob.type};base64,${await readAsBase64(blob)}`;
  if (file.type === 'image/svg+xml') {
    const unchanged = await address(file);
    await drawable(unchanged);
    return unchanged;
  }
  const picture = await createImageBitmap(file);
  const size = fittedSize(picture, longestSide);
  // Pickers on phones may not tell what a file is.
  if (size.width === picture.width && size.height === picture.height && file.type.startsWith('image/')) {
    const unchanged = await address(file);
    if (unchanged.length < longestUnchanged) return unchanged;
  }
  return address(await redrawn(picture, size, file.type === 'image/jpeg' ? 'image/jpeg' : 'image/png'));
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

function redrawn(picture: ImageBitmap, size: Size, type: string): Promise<Blob> {
  const canvas = Object.assign(document.createElement('canvas'), size);
  const pen = canvas.getContext('2d')!;
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(picture, 0, 0, size.width, size.height);
  picture.close();
  return new Promise((resolve, reject) => {
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The picture could not be drawn.'))), type, 0.85);
  });
}

function drawable(address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const picture = new Image();
    picture.onload = () => resolve();
    picture.onerror = () => reject(new Error('The file is no picture.'));
    picture.src = address;
  });
}
