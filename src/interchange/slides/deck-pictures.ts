import type PptxGenJS from 'pptxgenjs';
import type { Widget } from '../../core/reports/widget';
import { contentBox } from './deck-look';

/** A picture as every reader of slides can show it, with its size in pixels. */
interface DeckPicture {
  /** A data address of a PNG or JPEG file. */
  data: string;
  w: number;
  h: number;
}

/** Puts the picture of a widget on a slide, whole or filling all the room. Tells whether there is one that can be read. */
export async function addDeckPicture(slide: PptxGenJS.Slide, { image = '', fit }: Widget, altText: string) {
  const picture = readPicture(image) ?? (await redrawnPicture(image));
  if (!picture) return false;
  const { data, w, h } = picture;
  const { x, y, w: width, h: height } = contentBox;
  if (fit === 'cover') {
    // The writer crops by the picture's own proportions.
    const side = Math.max(w, h);
    slide.addImage({ data, altText, x, y, w: w / side, h: h / side, sizing: { type: 'cover', w: width, h: height } });
  } else {
    const scale = Math.min(width / w, height / h);
    const [ownWidth, ownHeight] = [w * scale, h * scale];
    slide.addImage({
      data,
      altText,
      x: x + (width - ownWidth) / 2,
      y: y + (height - ownHeight) / 2,
      w: ownWidth,
      h: ownHeight,
    });
  }
  return true;
}

/** A PNG or JPEG picture with the size that its file tells; undefined for anything else. */
function readPicture(address: string): DeckPicture | undefined {
  const [, kind, content] = /^data:image\/(png|jpe?g);base64,(.+)$/is.exec(address) ?? [];
  if (!kind) return undefined;
  try {
    const bytes = Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
    const view = new DataView(bytes.buffer);
    const size = kind.toLowerCase() === 'png' ? pngSize(view) : jpegSize(view);
    return size && size.w > 0 && size.h > 0 ? { data: address, ...size } : undefined;
  } catch {
    // It is cut off, or not written in that way at all.
    return undefined;
  }
}

function pngSize(view: DataView) {
  return view.getUint32(0) === 0x89504e47 ? { w: view.getUint32(16), h: view.getUint32(20) } : undefined;
}

/** Goes from segment to segment until one describes the frame. */
function jpegSize(view: DataView) {
  if (view.getUint16(0) !== 0xffd8) return undefined;
  for (let at = 2; ; at += 2 + view.getUint16(at + 2)) {
    const marker = view.getUint16(at);
    const isFrame = marker >= 0xffc0 && marker <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(marker);
    if (isFrame) return { w: view.getUint16(at + 7), h: view.getUint16(at + 5) };
    if (marker < 0xff00) return undefined;
  }
}

/** Any other picture that the browser can show, as PNG. Without a browser there is none. */
async function redrawnPicture(address: string): Promise<DeckPicture | undefined> {
  if (!address.startsWith('data:') || !globalThis.document) return undefined;
  const image = new Image();
  image.src = address;
  try {
    await image.decode();
  } catch {
    return undefined;
  }
  // Drawings in SVG have any size, often none.
  const [ownWidth, ownHeight] = [image.naturalWidth || 300, image.naturalHeight || 150];
  const scale = /^data:image\/svg/i.test(address) ? 1600 / Math.max(ownWidth, ownHeight) : 1;
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(ownWidth * scale));
  canvas.height = Math.max(1, Math.round(ownHeight * scale));
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height);
  return { data: canvas.toDataURL('image/png'), w: canvas.width, h: canvas.height };
}
