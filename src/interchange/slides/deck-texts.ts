import type PptxGenJS from 'pptxgenjs';
import { sum } from '../../basics/numbers';
import { plainText } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import { formatDay } from '../../core/reports/texts';
import type { Schedule } from '../../core/schedule/schedule';
import { contentBox, deckColors, type SlideBox } from './deck-look';

/** "05-Mar-24"; unlike on screen, empty for a missing date. */
export function deckDay(time: Time | null | undefined): string {
  const text = formatDay(time);
  return text === '–' ? '' : text;
}

export function filledText(text: string, schedule: Schedule | null): string {
  return fillPlaceholders(text, schedule, deckDay).trim();
}

interface TextLook extends Pick<PptxGenJS.TextPropsOptions, 'align' | 'bold' | 'valign'> {
  fontSize: number;
  color: string;
}

/** Writes a text into its box, as `fittedText` has it. */
export function addFittedText(slide: PptxGenJS.Slide, text: string, box: SlideBox, look: TextLook): void {
  const fitted = fittedText(text, box, look.fontSize, look.bold);
  slide.addText(fitted.text, { ...box, margin: 0, valign: 'middle', ...look, fontSize: fitted.fontSize });
}

/** A line below the table or chart of a slide, about what that leaves out. */
export function addLastLine(slide: PptxGenJS.Slide, text: string): void {
  const box = { ...contentBox, y: contentBox.y + contentBox.h, h: 0.17 };
  addFittedText(slide, text, box, { fontSize: 9, color: deckColors.muted });
}

/** A text in a size in which it fits its box, which is smaller for a long one. One that is far too long ends in "…". */
export function fittedText(text: string, box: Pick<SlideBox, 'w' | 'h'>, most: number, bold = false) {
  const plain = plainText(text);
  let fontSize = most;
  const hasRoom = (shown: string) => textHeight(shown, box.w, fontSize, bold) <= 72 * box.h || shown.length < 2;
  while (fontSize > smallest && !hasRoom(plain)) fontSize--;
  let shown = plain;
  while (!hasRoom(shown)) shown = shown.slice(0, 0.95 * shown.length);
  return { text: shown === plain ? plain : plainText(`${shown}…`), fontSize };
}

const smallest = 7;

/** In points. An estimate: nothing here can measure text, and a reader may have another font. */
function textHeight(text: string, width: number, fontSize: number, bold: boolean): number {
  const perLine = Math.floor((72 * width) / ((bold ? 0.66 : 0.55) * fontSize));
  const lines = sum(text.split('\n').map(({ length }) => Math.max(1, Math.ceil(length / perLine))));
  return lines * 1.33 * fontSize;
}
