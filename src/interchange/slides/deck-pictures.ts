import type PptxGenJS from 'pptxgenjs';
import { plainText } from '../../basics/texts';
import type { Widget } from '../../core/reports/widget';
import { loadPicture, redrawnPicture } from '../../platform/pictures';
import { contentBox } from './deck-look';

/** Puts the picture of a widget on a slide, whole or filling all the room; none if it cannot be read. */
export async function addDeckPicture(slide: PptxGenJS.Slide, { image = '', fit }: Widget, altText: string) {
  const picture = await loadPicture(image).catch(() => null);
  if (!picture) return;
  const { naturalWidth, naturalHeight } = picture;
  // Drawings in SVG can be without a size.
  const [width, height] = naturalWidth && naturalHeight ? [naturalWidth, naturalHeight] : [300, 150];
  const longest = Math.max(width, height);
  // Other kinds are not shown by every program. Drawings may be tiny, so they are made as wide as a slide.
  const size = { width: Math.ceil((1600 * width) / longest), height: Math.ceil((1600 * height) / longest) };
  const isKnown = /^data:image\/(png|jpeg);base64,/.test(image);
  const { x, y, ...room } = contentBox;
  slide.addImage({
    data: isKnown ? image : await redrawnPicture(picture, size, 'image/png'),
    altText: plainText(altText),
    x,
    y,
    // From these, only the proportions are taken.
    w: width / longest,
    h: height / longest,
    sizing: { type: fit === 'cover' ? 'cover' : 'contain', ...room },
  });
}
