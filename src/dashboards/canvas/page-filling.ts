import { clamp, sum } from '../../basics/numbers';

/** Where a card lies among the tracks of the grid, from 0 on. */
export interface CardPlace {
  first: number;
  last: number;
  /** By which share of its height it can grow before it looks stretched; 0 for what makes no use of more height. */
  growth: number;
}

interface Sheets {
  /** Between the tracks. */
  gap: number;
  /** The height of a sheet, and what the head of the page takes from the first. */
  sheet: number;
  head: number;
}

interface FilledPages {
  tracks: readonly number[];
  /** The tracks that begin a new sheet. */
  starts: ReadonlySet<number>;
  /** How many sheets that takes. */
  sheets: number;
}

/** Tracks that no card joins with others. A sheet can end between them. */
type Band = readonly number[];

interface Page {
  bands: Band[];
  room: number;
  /** It does not go on below a card that is longer than a sheet. */
  isNew: boolean;
}

/** Lays tracks of some heights on sheets, without cutting a card that has room on one. Charts take what a sheet leaves. */
export function fillPages(
  tracks: readonly number[],
  cards: readonly CardPlace[],
  { gap, sheet, head }: Sheets,
): FilledPages {
  const growths = tracks.map(() => 0);
  for (const card of cards) for (const track of tracksOf(card)) growths[track] = Math.max(growths[track], card.growth);
  const mostGrowth = (bands: readonly Band[]) => sum(bands.flat().map((track) => tracks[track] * growths[track]));
  const heightOf = (bands: readonly Band[]) => sum(bands.flat().map((track) => tracks[track] + gap)) - gap;

  let sheets = 1;
  const pages: Page[] = [{ bands: [], room: sheet - head - slack, isNew: false }];
  for (const [place, band] of bandsOf(tracks.length, cards).entries()) {
    const { bands, room } = pages.at(-1)!;
    if (heightOf([band]) > sheet) {
      // It goes on over several sheets from where it begins, so nothing before it may grow.
      const used = sheet - room + heightOf([...bands, band]);
      sheets += Math.floor(used / sheet);
      pages.splice(-1, 1, { bands: [], room: sheet - (used % sheet) - gap, isNew: false });
    } else if (place > 0 && heightOf([...bands, band]) > room) {
      sheets++;
      pages.push({ bands: [band], room: sheet - slack, isNew: true });
    } else bands.push(band);
  }

  // A last sheet with little on it takes from the one before, if charts can fill what that leaves there.
  for (let place = pages.length - 1; place > 0; place--) {
    const [before, page] = [pages[place - 1], pages[place]];
    while (page.isNew && before.bands.length > 1) {
      const left = before.bands.slice(0, -1);
      const more = [before.bands.at(-1)!, ...page.bands];
      const canFill = before.room - heightOf(left) <= mostGrowth(left);
      if (heightOf(more) >= heightOf(before.bands) || !canFill) break;
      before.bands = left;
      page.bands = more;
    }
  }

  const filled = [...tracks];
  for (const { bands, room } of pages) {
    const share = clamp((room - heightOf(bands)) / (mostGrowth(bands) || 1), 0, 1);
    for (const track of bands.flat()) filled[track] *= 1 + share * growths[track];
  }
  return { tracks: filled, starts: new Set(pages.flatMap(({ bands, isNew }) => (isNew ? [bands[0][0]] : []))), sheets };
}

/** Browsers round heights, and a sheet that is too full by a hair would lose its last card to the next. */
const slack = 8;

export function bandsOf(trackCount: number, cards: readonly CardPlace[]): Band[] {
  const joined = new Set(cards.flatMap((card) => tracksOf(card).slice(1)));
  const bands: number[][] = [];
  for (let track = 0; track < trackCount; track++) {
    if (joined.has(track)) bands.at(-1)!.push(track);
    else bands.push([track]);
  }
  return bands;
}

function tracksOf({ first, last }: CardPlace): number[] {
  return Array.from({ length: last - first + 1 }, (_, place) => first + place);
}
