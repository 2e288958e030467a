import { type RefObject, useEffect } from 'react';
import { groupedBy } from '../../basics/grouping';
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
 * Arranges a canvas that is drawn for paper, so that its sheets are filled and no card is cut that has room on one. The
 * result takes that back.
 */
export function layOutOnPaper(canvas: HTMLElement): () => void {
  const grid = canvas.querySelector<HTMLElement>('.dash-grid');
  if (!grid) return () => {};
  const cards = [...grid.querySelectorAll<HTMLElement>(':scope > .widget')];
  const width = Number.parseFloat(getComputedStyle(grid).width);
  const sheet = width * (canvas.matches('.orient-portrait') ? longSide / shortSide : shortSide / longSide);

  markLongCards(grid, cards, sheet);
  measureAll();
  for (const card of cardsAlone(grid, cards)) {
    if (card.querySelector('.report-table, .chart.fitted')) card.dataset.alone = '';
    else if (card.querySelector('.widget-body > p.muted:only-child')) card.dataset.alone = 'note';
  }
  measureAll();

  const { tracks, places, gap, scale } = gridOf(grid, cards);
  const head = (grid.getBoundingClientRect().top - canvas.getBoundingClientRect().top) / scale;
  const filled = fillPages(tracks, places, { gap, sheet, head });
  grid.style.gridTemplateRows = filled.tracks.map((height) => `minmax(${height}px, auto)`).join(' ');
  for (const [place, card] of cards.entries()) {
    if (filled.starts.has(places[place].first)) card.dataset.pageStart = '';
  }
  measureAll();
  return () => {
    grid.style.gridTemplateRows = '';
    for (const { dataset } of cards) {
      delete dataset.long;
      delete dataset.alone;
      delete dataset.pageStart;
    }
  };
}

/** Of the paper within its margins, as in the style sheet, in millimetres. */
const longSide = 277;
const shortSide = 190;

/**
 * Marks the cards that are longer than a sheet. The grid has room for a card that goes on over several sheets only where
 * nothing stands beside it.
 */
function markLongCards(grid: HTMLElement, cards: readonly HTMLElement[], sheet: number): void {
  const isLong = (card: HTMLElement) => Number.parseFloat(getComputedStyle(card).height) > sheet;
  // Each is then as high as its own content, not as its neighbours.
  grid.style.alignItems = 'start';
  const long = cards.filter(isLong);
  grid.style.alignItems = '';
  for (const card of long) card.dataset.long = '';
  // With the whole width, some are no longer too long.
  for (const card of long) if (!isLong(card)) card.dataset.long = 'fits';
}

/** The cards that have nothing beside them. */
function cardsAlone(grid: HTMLElement, cards: readonly HTMLElement[]): HTMLElement[] {
  const { tracks, places } = gridOf(grid, cards);
  const bandOf = new Map(bandsOf(tracks.length, places).flatMap((band, place) => band.map((track) => [track, place])));
  const byBand = groupedBy([...cards.keys()], (card) => bandOf.get(places[card].first));
  return [...byBand.values()].filter(({ length }) => length === 1).map(([card]) => cards[card]);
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
