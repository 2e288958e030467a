import { type RefObject, useEffect } from 'react';
import { groupedBy } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { measureAll } from '../../ui/watch-size';
import { bandsOf, type CardPlace, fillPages } from './page-filling';

/** Lays the canvas out on sheets as long as the browser prints it. Belongs after `usePrinting`, which draws it for paper. */
export function usePaperLayout(canvas: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    let takeBack = () => {};
    const begin = () => {
      takeBack();
      takeBack = canvas.current ? layOutOnPaper(canvas.current) : () => {};
    };
    const end = () => {
      takeBack();
      takeBack = () => {};
      measureAll();
    };
    window.addEventListener('beforeprint', begin);
    window.addEventListener('afterprint', end);
    return () => {
      window.removeEventListener('beforeprint', begin);
      window.removeEventListener('afterprint', end);
    };
  }, [canvas]);
}

/**
 * Arranges a canvas that is drawn for paper, so that its sheets are filled and no card is cut that has room on one. It is
 * drawn a little smaller where that saves a sheet. The result takes all that back.
 */
export function layOutOnPaper(canvas: HTMLElement): () => void {
  const usual = layOut(canvas);
  if (usual.sheets === 1) return usual.takeBack;
  usual.takeBack();
  const smaller = layOut(canvas, '0.68');
  if (smaller.sheets < usual.sheets) return smaller.takeBack;
  smaller.takeBack();
  return layOut(canvas).takeBack;
}

/** Arranges it on so many sheets, in a size of its own or that of the style sheet. */
function layOut(canvas: HTMLElement, size = ''): { sheets: number; takeBack: () => void } {
  const grid = canvas.querySelector<HTMLElement>('.dash-grid');
  if (!grid) return { sheets: 1, takeBack: () => {} };
  canvas.style.setProperty('--print-size', size);
  const cards = [...grid.querySelectorAll<HTMLElement>(':scope > .widget')];
  const width = Number.parseFloat(getComputedStyle(grid).width);
  const sheet = width * (canvas.matches('.orient-portrait') ? longSide / shortSide : shortSide / longSide);

  measureAll();
  const head = (grid.getBoundingClientRect().top - canvas.getBoundingClientRect().top) / gridOf(grid, cards).scale;
  markLongCards(grid, cards, { sheet, head });
  measureAll();
  for (const { together } of bandsOfCards(grid, cards)) {
    if (together.length !== 1) continue;
    const [card] = together;
    if (card.querySelector('.report-table, .chart.fitted')) card.dataset.alone = '';
    else if (card.querySelector('.widget-body > p.muted:only-child')) card.dataset.alone = 'note';
  }
  measureAll();

  const { tracks, places, gap } = gridOf(grid, cards);
  // No sheet ends between a heading and what it heads.
  const kept = places.map((place, index) =>
    cards[index].matches('.kind-banner') ? { ...place, last: Math.min(place.last + 1, tracks.length - 1) } : place,
  );
  const filled = fillPages(tracks, kept, { gap, sheet, head });
  grid.style.gridTemplateRows = filled.tracks.map((height) => `minmax(${height}px, auto)`).join(' ');
  for (const [place, card] of cards.entries()) {
    if (filled.starts.has(places[place].first)) card.dataset.pageStart = '';
  }
  measureAll();
  const takeBack = () => {
    canvas.style.removeProperty('--print-size');
    grid.style.gridTemplateRows = '';
    for (const { dataset } of cards) {
      delete dataset.long;
      delete dataset.alone;
      delete dataset.pageStart;
    }
  };
  return { sheets: filled.sheets, takeBack };
}

/** Of the paper within its margins, as in the style sheet, in millimetres. */
const longSide = 277;
const shortSide = 190;

/**
 * Marks the cards that are longer than a sheet, and of those that are so together, the longest. The grid has room for a card
 * that goes on over several sheets only where nothing stands beside it.
 */
function markLongCards(
  grid: HTMLElement,
  cards: readonly HTMLElement[],
  { sheet, head }: { sheet: number; head: number },
): void {
  const heightOf = (card: HTMLElement) => Number.parseFloat(getComputedStyle(card).height);
  // Each is then as high as its own content, not as its neighbours.
  grid.style.alignItems = 'start';
  const heights = new Map(cards.map((card) => [card, heightOf(card)]));
  grid.style.alignItems = '';
  // The head must not stand alone on the first sheet.
  const long = cards.filter((card) => heights.get(card)! > sheet - (card === cards[0] ? head : 0));
  for (const card of long) card.dataset.long = '';
  // With the whole width, some are no longer too long.
  for (const card of long) if (heightOf(card) <= sheet) card.dataset.long = 'fits';

  for (let left = cards.length; left > 0; left--) {
    const tooLong = bandsOfCards(grid, cards).find(
      ({ together, height }, place) => together.length > 1 && height > sheet - (place === 0 ? head : 0),
    );
    if (!tooLong) return;
    const longest = tooLong.together.reduce((one, other) => (heights.get(other)! > heights.get(one)! ? other : one));
    longest.dataset.long = 'fits';
  }
}

/** The cards that no sheet can end between, from the top down, and how high they are together. */
function bandsOfCards(grid: HTMLElement, cards: readonly HTMLElement[]) {
  const { tracks, places, gap } = gridOf(grid, cards);
  const bands = bandsOf(tracks.length, places);
  const bandOf = new Map(bands.flatMap((band) => band.map((track) => [track, band])));
  const byBand = groupedBy([...cards.keys()], (card) => bandOf.get(places[card].first));
  return bands.map((band) => ({
    together: (byBand.get(band) ?? []).map((card) => cards[card]),
    height: sum(band.map((track) => tracks[track] + gap)) - gap,
  }));
}

/** The tracks of a grid and the places of its cards, in the units of its style. */
function gridOf(grid: HTMLElement, cards: readonly HTMLElement[]) {
  const look = getComputedStyle(grid);
  const tracks = look.gridTemplateRows.split(' ').map(Number.parseFloat);
  const gap = Number.parseFloat(look.rowGap);
  const { top, width } = grid.getBoundingClientRect();
  const scale = width / Number.parseFloat(look.width);
  const ends: number[] = [];
  for (const height of tracks) ends.push((ends.at(-1) ?? -gap) + gap + height);
  const trackAt = (y: number) => ends.findIndex((end) => (y - top) / scale < end + gap / 2);
  const places = cards.map((card): CardPlace => {
    const box = card.getBoundingClientRect();
    const growth = card.querySelector('.chart.fitted') ? 0.7 : card.querySelector('.chart') ? 0.35 : 0;
    return { first: trackAt(box.top + 1), last: trackAt(box.bottom - 1), growth };
  });
  return { tracks, places, gap, scale };
}
