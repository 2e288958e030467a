import type PptxGenJS from 'pptxgenjs';
import { plainText } from '../../basics/texts';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { pageFacts, pageFactsText } from '../../core/reports/dashboard/dashboard-texts';
import type { Schedule } from '../../core/schedule/schedule';
import { contentBox, deckColors, deckFont, type SlideBox } from './deck-look';
import type { DeckPicture } from './deck-pictures';
import { addFittedText, deckDay, filledText } from './deck-texts';
import { countLines, fittedText, lineHeight } from './fitted-text';

/** The layouts of slides, which differ in where their title stands. */
const layouts = {
  content: { name: 'VANTREL', box: { ...contentBox, y: 0.25, h: 0.55 }, fontSize: 22, valign: 'middle' },
  heading: {
    name: 'VANTREL heading',
    box: { ...contentBox, x: 0.9, y: 2, w: 11.5, h: 1.6 },
    fontSize: 36,
    valign: 'bottom',
  },
} as const;

/** Says what a deck is about, and gives its slides what stands on all of them. */
export function prepareDeck(
  deck: PptxGenJS,
  dashboard: Dashboard,
  schedule: Schedule | null,
  logo: DeckPicture | null,
): void {
  const { name, page = {} } = dashboard;
  deck.layout = 'LAYOUT_WIDE';
  deck.title = plainText(name);
  deck.company = 'Vantrel 4D';
  deck.theme = { headFontFace: deckFont, bodyFontFace: deckFont };

  const { title, muted, accent, background } = deckColors;
  const dataDate = deckDay(schedule?.dataDate);
  const { footer: own = '' } = page;
  // What the typed text names by a placeholder is not said twice.
  const footer = [
    filledText(own, schedule),
    !own.includes('{project}') && schedule?.projectCode,
    !own.includes('{datadate}') && dataDate && `Data date ${dataDate}`,
    pageFactsText(pageFacts(dashboard, schedule, true), own),
  ]
    .filter(Boolean)
    .join(' · ');
  const small = { y: 7.05, h: 0.3, margin: 0, valign: 'middle', color: muted } as const;
  const footerBox = { ...small, x: contentBox.x, w: 9 };
  const { text, fontSize } = fittedText(footer, footerBox, 9);
  for (const layout of Object.values(layouts)) {
    deck.defineSlideMaster({
      title: layout.name,
      background: { color: background },
      objects: [
        { rect: { x: 0, y: 0, w: 13.333, h: 0.08, fill: { color: accent } } },
        { text: { text, options: { ...footerBox, fontSize } } },
        ...(logo ? [{ image: { data: logo.data, ...logoBox(logo) } }] : []),
        // As such, titles are listed in outlines and read aloud.
        {
          placeholder: {
            options: {
              ...layout.box,
              name: 'title',
              type: 'title',
              margin: 0,
              align: 'left',
              valign: layout.valign,
              fontSize: layout.fontSize,
              bold: true,
              color: title,
            },
            text: '',
          },
        },
      ],
      slideNumber: { ...small, x: 12.333, w: 0.6, fontSize: 9, align: 'right' },
    });
  }
}

/** Between the footer and the number of the slide. */
function logoBox({ w, h }: DeckPicture): SlideBox {
  const scale = Math.min(2.2 / w, 0.36 / h);
  return { x: 12.2 - scale * w, y: 7.2 - (scale * h) / 2, w: scale * w, h: scale * h };
}

/** A new slide with its title, and below that what else is to be said of it. */
export function addTitledSlide(deck: PptxGenJS, title: string, about: readonly (string | undefined)[] = []) {
  const slide = addSlide(deck, title, layouts.content);
  addAbout(slide, about, { ...contentBox, y: 0.8, h: 0.4 }, 13);
  return slide;
}

/** A slide that says nothing but its title and a few words, in large letters. */
export function addHeadingSlide(
  deck: PptxGenJS,
  title: string,
  about: readonly (string | undefined)[] = [],
  text = '',
): void {
  const slide = addSlide(deck, title, layouts.heading);
  const box = { ...layouts.heading.box, y: 3.75, h: headingTextHeight(text) };
  if (text) addFittedText(slide, text, box, { fontSize: headingTextSize, color: deckColors.text, valign: 'top' });
  addAbout(slide, about, { ...box, y: box.y + box.h + (text ? 0.15 : 0), h: 0.9 }, 18);
}

/** Whether a text is too short to fill a slide below its title. */
export function isForHeadingSlide(text: string): boolean {
  return headingTextHeight(text) <= 2;
}

const headingTextSize = 24;

function headingTextHeight(text: string): number {
  return text ? countLines(text, layouts.heading.box.w, headingTextSize) * lineHeight(headingTextSize) : 0;
}

function addSlide(deck: PptxGenJS, title: string, { name, box, ...look }: (typeof layouts)[keyof typeof layouts]) {
  const { text, fontSize } = fittedText(title, box, look.fontSize, true);
  return deck.addSlide({ masterName: name }).addText([{ text, options: { fontSize } }], { placeholder: 'title' });
}

function addAbout(
  slide: PptxGenJS.Slide,
  texts: readonly (string | undefined)[],
  box: typeof contentBox,
  fontSize: number,
): void {
  const text = texts.filter(Boolean).join(' · ');
  if (text) addFittedText(slide, text, box, { fontSize, color: deckColors.muted, valign: 'top' });
}
