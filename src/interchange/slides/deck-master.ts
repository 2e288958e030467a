import type PptxGenJS from 'pptxgenjs';
import { plainText } from '../../basics/texts';
import type { Dashboard } from '../../core/reports/dashboard';
import type { Schedule } from '../../core/schedule/schedule';
import { deckColors, deckFont, slideSize } from './deck-look';
import { deckDay } from './deck-texts';
import { fittedText } from './text-fit';

/** Says what a deck is about, and gives it the masters with what stands on every slide. */
export function prepareDeck(deck: PptxGenJS, { name, page = {} }: Dashboard, schedule: Schedule | null): void {
  deck.layout = 'LAYOUT_WIDE';
  deck.title = plainText(name);
  deck.subject = plainText(schedule?.projectName ?? '');
  deck.author = 'Vantrel 4D';
  deck.company = 'Vantrel 4D';
  deck.theme = { headFontFace: deckFont, bodyFontFace: deckFont };

  const { title, muted, accent, background } = deckColors;
  const dataDate = deckDay(schedule?.dataDate);
  const footer = [page.footer, schedule?.projectCode, dataDate && `Data date ${dataDate}`].filter(Boolean).join(' · ');
  const small = { y: 7.05, h: 0.3, margin: 0, valign: 'middle', fontSize: 9, color: muted } as const;
  const { text } = fittedText(plainText(footer), { w: 9, h: small.h }, small.fontSize, small.fontSize);
  for (const [master, look] of Object.entries(titleLooks)) {
    deck.defineSlideMaster({
      title: master,
      background: { color: background },
      objects: [
        { rect: { x: 0, y: 0, w: slideSize.w, h: 0.08, fill: { color: accent } } },
        { text: { text, options: { ...small, x: 0.4, w: 9 } } },
        // As such, titles are listed in outlines and read aloud.
        {
          placeholder: {
            options: { name: 'title', type: 'title', margin: 0, valign: 'middle', color: title, ...look },
            text: '',
          },
        },
      ],
      slideNumber: { ...small, x: 12.4, w: 0.6, align: 'right' },
    });
  }
}

/** A new slide with its title, which stands alone in the middle of one that begins a section. */
export function addTitledSlide(
  deck: PptxGenJS,
  title: string,
  masterName: keyof typeof titleLooks = 'VANTREL',
): PptxGenJS.Slide {
  const slide = deck.addSlide({ masterName });
  const look = titleLooks[masterName];
  const { text, fontSize } = fittedText(plainText(title), look, look.fontSize, 14);
  return slide.addText([{ text, options: { fontSize } }], { placeholder: 'title' });
}

/** By the name of the master. */
const titleLooks = {
  VANTREL: { x: 0.4, y: 0.25, w: 12.533, h: 0.55, fontSize: 22, bold: true, align: 'left' },
  'VANTREL section': { x: 0.4, y: 3, w: 12.533, h: 1, fontSize: 28, bold: false, align: 'center' },
} as const;
