import type PptxGenJS from 'pptxgenjs';
import { plainText } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { fillPlaceholders } from '../../core/reports/dashboard-texts';
import { formatDay } from '../../core/reports/texts';
import type { Schedule } from '../../core/schedule/schedule';
import type { SlideBox } from './deck-look';
import { brokenLines, fittedText, linesWithin } from './text-fit';

/** "05-Mar-24"; unlike on screen, empty for a missing date. */
export function deckDay(time: Time | null | undefined): string {
  const text = formatDay(time);
  return text === '–' ? '' : text;
}

export function filledText(text: string, schedule: Schedule | null): string {
  return fillPlaceholders(text, schedule, deckDay).trim();
}

interface TextLook {
  fontSize: number;
  /** As small as this a text gets before it is cut. */
  least?: number;
  color: string;
  bold?: boolean;
  align?: 'left' | 'center';
  valign?: 'top' | 'middle';
}

/** Writes a text into its box, smaller where it is long. */
export function addFittedText(slide: PptxGenJS.Slide, text: string, box: SlideBox, look: TextLook): void {
  const { fontSize, least = fontSize, ...others } = look;
  const fitted = fittedText(plainText(text), box, fontSize, least);
  slide.addText(fitted.text, { ...box, margin: 0, valign: 'middle', ...others, fontSize: fitted.fontSize });
}

/** The same for a text that nothing may be cut from: what has no room goes on further slides. */
export function addLongText(newSlide: () => PptxGenJS.Slide, text: string, box: SlideBox, look: TextLook): void {
  const { fontSize: most, least = most, ...others } = look;
  const plain = plainText(text);
  let fontSize = most;
  while (fontSize > least && brokenLines(plain, box.w, fontSize).length > linesWithin(box.h, fontSize)) fontSize--;
  const lines = brokenLines(plain, box.w, fontSize);
  const room = linesWithin(box.h, fontSize);
  for (let from = 0; from < lines.length; from += room) {
    const shown = lines.slice(from, from + room).join('');
    newSlide().addText(shown, { ...box, margin: 0, valign: 'top', ...others, fontSize });
  }
}
