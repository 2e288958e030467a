import type PptxGenJS from 'pptxgenjs';
import { plainText } from '../../basics/texts';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { shortFilterText } from '../../core/reports/dashboard/dashboard-texts';
import type { Schedule } from '../../core/schedule/schedule';
import { contentBox, deckColors, deckFont } from './deck-look';
import { deckDay, fittedText } from './deck-texts';

const masterName = 'VANTREL';
const titleBox = { ...contentBox, y: 0.25, h: 0.55 };
const titleSize = 22;

/** Says what a deck is about, and gives it the master with what stands on every slide. */
export function prepareDeck(deck: PptxGenJS, { name, page = {}, slices }: Dashboard, schedule: Schedule | null): void {
  deck.layout = 'LAYOUT_WIDE';
  deck.title = plainText(name);
  deck.company = 'Vantrel 4D';
  deck.theme = { headFontFace: deckFont, bodyFontFace: deckFont };

  const { title, muted, accent, background } = deckColors;
  const dataDate = deckDay(schedule?.dataDate);
  const project = [schedule?.projectCode, dataDate && `Data date ${dataDate}`, shortFilterText(slices)];
  const footer = [page.footer, ...project].filter(Boolean).join(' · ');
  const small = { y: 7.05, h: 0.3, margin: 0, valign: 'middle', color: muted } as const;
  const footerBox = { ...small, x: contentBox.x, w: 9 };
  const { text, fontSize } = fittedText(footer, footerBox, 9);
  deck.defineSlideMaster({
    title: masterName,
    background: { color: background },
    objects: [
      { rect: { x: 0, y: 0, w: 13.333, h: 0.08, fill: { color: accent } } },
      { text: { text, options: { ...footerBox, fontSize } } },
      // As such, titles are listed in outlines and read aloud.
      {
        placeholder: {
          options: {
            ...titleBox,
            name: 'title',
            type: 'title',
            margin: 0,
            align: 'left',
            valign: 'middle',
            fontSize: titleSize,
            bold: true,
            color: title,
          },
          text: '',
        },
      },
    ],
    slideNumber: { ...small, x: 12.4, w: 0.6, fontSize: 9 },
  });
}

export function addTitledSlide(deck: PptxGenJS, title: string): PptxGenJS.Slide {
  const { text, fontSize } = fittedText(title, titleBox, titleSize, true);
  return deck.addSlide({ masterName }).addText([{ text, options: { fontSize } }], { placeholder: 'title' });
}
