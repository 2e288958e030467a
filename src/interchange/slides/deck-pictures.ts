import type PptxGenJS from 'pptxgenjs';
import { plainText } from '../../basics/texts';
import type { Widget } from '../../core/reports/widget';
import { contentBox } from './deck-look';

/** Puts the picture of a widget on a slide, whole or filling all the room; none if it cannot be read. */
export async function addDeckPicture(slide: PptxGenJS.Slide, { image = '', fit }: Widget, altText: string) {
  const picture = new Image();
  picture.src = image;
  try {
    await picture.decode();
  } catch {
    return;
  }
  // Drawings in SVG can be without a size.
  const { naturalWidth: width = 0, naturalHeight: height = 0 } = picture;
  const [w, h] = width && height ? [width, height] : [300, 150];
  const { x, y, ...room } = contentBox;
  slide.addImage({
    data: /^data:image\/(png|jpeg);base64,/.test(image) ? image : asPng(picture, w, h),
    altText: plainText(altText),
    x,
    y,
    // From these, only the proportions are taken.
    w: w / Math.max(w, h),
    h: h / Math.max(w, h),
    sizing: { type: fit === 'cover' ? 'cover' : 'contain', ...room },
  });
}

/** Other pictures are not shown by every program. */
function asPng(picture: HTMLImageElement, width: number, height: number): string {
  // As a slide is wide: drawings in SVG may be tiny.
  const scale = 1600 / Math.max(width, height);
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil(width * scale);
  canvas.height = Math.ceil(height * scale);
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL('image/png');
}
