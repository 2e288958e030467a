import type PptxGenJS from 'pptxgenjs';
import { plainText } from '../../basics/texts';
import type { Widget } from '../../core/reports/widget';
import { loadPicture, redrawnPicture } from '../../platform/pictures';
import { contentBox } from './deck-look';

/** A picture in a form that all programs show. */
export interface DeckPicture {
  data: string;
  /** Only their proportions count. */
  w: number;
  h: number;
  fit: NonNullable<Widget['fit']>;
}

/** A picture as widgets hold it; null if there is none that can be read. */
export async function deckPicture({
  image = '',
  fit = 'contain',
}: Pick<Widget, 'image' | 'fit'>): Promise<DeckPicture | null> {
  const picture = image && (await loadPicture(image).catch(() => null));
  if (!picture) return null;
  const { naturalWidth, naturalHeight } = picture;
  // Drawings in SVG can be without a size.
  const [width, height] = naturalWidth && naturalHeight ? [naturalWidth, naturalHeight] : [300, 150];
  const longest = Math.max(width, height);
  // Drawings may be tiny, so they are made as wide as a slide.
  const size = { width: Math.ceil((1600 * width) / longest), height: Math.ceil((1600 * height) / longest) };
  const isKnown = /^data:image\/(png|jpeg);base64,/.test(image);
  const data = isKnown ? image : await redrawnPicture(picture, size, 'image/png');
  return { data, w: width / longest, h: height / longest, fit };
}

/** Puts a picture on a slide, whole or filling all the room. */
export function addDeckPicture(slide: PptxGenJS.Slide, { fit, ...picture }: DeckPicture, altText: string): void {
  const { x, y, ...room } = contentBox;
  slide.addImage({ ...picture, altText: plainText(altText), x, y, sizing: { type: fit, ...room } });
}
