import { formatDate } from '../../core/fields/display';
import type { BandRow } from '../../core/layouts/activity-bands';
import type { ShownColumn } from '../../core/layouts/layout-columns';
import type { TextCell } from '../../interchange/layout-html';

/** The dates of bands by the columns that they stand under. */
export const bandTotals = new Map<string, 'start' | 'finish'>([
  ['start', 'start'],
  ['earlyStart', 'start'],
  ['finish', 'finish'],
  ['earlyFinish', 'finish'],
]);

/** The label of a band, which goes on over the columns that have nothing for it, and a cell for each column after it. */
export function bandCells(
  band: BandRow,
  columns: readonly ShownColumn[],
  hasTotals: boolean,
): [label: TextCell, ...TextCell[]] {
  const least = Math.max(1, columns.findIndex(({ id }) => id === 'name') + 1);
  const firstTotal = columns.findIndex(({ id }, place) => hasTotals && place >= least && bandTotals.has(id));
  const span = firstTotal < 0 ? columns.length : firstTotal;
  const others = columns.slice(span).map(({ id }) => {
    const total = bandTotals.get(id);
    return { text: total ? formatDate(band[total]) : '', span: 1 };
  });
  return [{ text: band.label, span }, ...others];
}
