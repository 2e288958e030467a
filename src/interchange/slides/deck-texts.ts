import type PptxGenJS from 'pptxgenjs';
import type { Time } from '../../basics/time';
import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import { reportDay } from '../../core/reports/texts';
import type { Schedule } from '../../core/schedule/schedule';
import { contentBox, deckColors, type SlideBox } from './deck-look';
import { fittedText } from './fitted-text';

/** "05-Mar-24"; unlike on screen, empty for a missing date. */
export function deckDay(time: Time | null | undefined): string {
  const text = reportDay(time);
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
