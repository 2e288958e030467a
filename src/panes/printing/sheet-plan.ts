import { clamp, sum } from '../../basics/numbers';
import { totalWidth } from '../../core/layouts/layout-columns';

/** The part of a page that table and chart share, in pixels. */
export interface SheetRoom {
  width: number;
  height: number;
}

interface SheetContent<Column, Row> {
  rows: readonly Row[];
  /** Whether a row stands over those that follow. */
  isHeading: (row: Row) => boolean;
  /** In pixels: that of all rows, or of each. */
  rowHeight: number | readonly number[];
  headHeight: number;
  /** None when the table is hidden. */
  columns: readonly Column[];
  hasChart: boolean;
}

/** How rows and columns are divided among pages. */
export interface SheetPlan<Column> {
  /** By how much table and chart are drawn smaller than on the screen. */
  scale: number;
  /** Both in pixels before that, and the same on all pages. */
  tableWidth: number;
  chartWidth: number;
  pages: readonly SheetPart<Column>[];
}

/** What one page shows. */
export interface SheetPart<Column> {
  /** The first row, and the one after the last. */
  first: number;
  end: number;
  columns: readonly Column[];
}

/** What the table takes of the width beside a chart: usually, and at most, when its text would otherwise be small. */
const usualShare = 0.55;
const largestShare = 0.75;
const pleasantScale = 0.7;
const smallestScale = 0.5;

/**
 * Fits the columns and the whole chart into the width of a page, and as many whole rows as it has room for. Columns that
 * could not be read there go on a page of their own, beside the same rows and bars.
 */
export function planSheets<Column extends { width: number }, Row extends { depth: number }>(
  room: SheetRoom,
  content: SheetContent<Column, Row>,
): SheetPlan<Column> {
  const { headHeight, columns, hasChart } = content;
  const mostWidth = room.width * (hasChart ? largestShare : 1);
  const usualWidth = room.width * (hasChart ? usualShare : 1);
  const parts = columnParts(columns, mostWidth / smallestScale);
  const widest = Math.max(...parts.map(totalWidth));
  const scale = Math.min(1, Math.max(usualWidth / widest, Math.min(pleasantScale, mostWidth / widest)));

  const width = room.width / scale;
  const tableWidth = hasChart ? widest : width;
  const pages = rowParts(content, room.height / scale - headHeight).flatMap((part) =>
    parts.map((shown) => ({ ...part, columns: shown })),
  );
  return { scale, tableWidth, chartWidth: width - tableWidth, pages };
}

/**
 * The columns as wide as their texts need, as far as the page has room: on paper nobody can widen a column. For IDs and
 * names, all text may become a little smaller.
 */
export function withRoomForTexts<Column extends { id: string; width: number }>(
  columns: readonly Column[],
  neededWidth: (column: Column, place: number) => number,
  { room, hasChart }: { room: SheetRoom; hasChart: boolean },
): Column[] {
  const usualWidth = room.width * (hasChart ? usualShare : 1);
  let width = totalWidth(columns);
  return columns.map((column, place) => {
    const mostWidth = usualWidth / (column.id === 'code' || column.id === 'name' ? pleasantScale : 1);
    // A single long text must not take the room of all others.
    const mostGrowth = Math.min(column.width, mostWidth - width);
    if (mostGrowth <= 0) return column;
    const growth = clamp(neededWidth(column, place) - column.width, 0, mostGrowth);
    width += growth;
    return { ...column, width: column.width + growth };
  });
}

/**
 * Widths as they are needed; where that is too much for a page, the widest become alike, but none of them narrow. If even
 * narrow columns take several pages, they have the room of these.
 */
export function sharedWidths(needed: readonly number[], pageWidth: number): number[] {
  const least = sum(needed.map((width) => Math.min(width, leastShared)));
  const room = pageWidth / printOfTexts;
  let left = least > pageWidth / smallestScale ? room * Math.ceil(least / room) : room;
  let count = needed.length;
  for (const width of needed.toSorted((one, other) => one - other)) {
    if (width * count > left) break;
    left -= width;
    count--;
  }
  const most = count > 0 ? Math.max(leastShared, Math.floor(left / count)) : Infinity;
  return needed.map((width) => Math.min(width, most));
}

/** In smaller print, texts take several lines instead. */
const printOfTexts = 0.8;

/** Dates, figures and IDs take less, and stay on one line. */
const leastShared = 150;

/** The columns for each page across. The first two, mostly ID and name, tell on all of them which rows they are. */
function columnParts<Column extends { width: number }>(columns: readonly Column[], width: number): Column[][] {
  const names = columns.slice(0, 2);
  const others = columns.slice(2);
  const filledUpTo = (most: number) => {
    const parts = [[...names]];
    for (const column of others) {
      const part = parts[parts.length - 1];
      if (part.length === names.length || totalWidth(part) + column.width <= most) part.push(column);
      else parts.push([...names, column]);
    }
    return parts;
  };
  const { length } = filledUpTo(width);
  // On no more pages than that, but evenly filled, so that the text is as large as it can be.
  let evenWidth = totalWidth(names) + totalWidth(others) / length;
  while (filledUpTo(evenWidth).length > length) evenWidth += 10;
  return filledUpTo(evenWidth);
}

type Rows<Row> = Pick<SheetContent<unknown, Row>, 'rows' | 'isHeading' | 'rowHeight'>;

function rowParts<Row extends { depth: number }>(content: Rows<Row>, pageHeight: number) {
  const parts = [{ first: 0, end: pageEnd(content, 0, pageHeight) }];
  for (let { end } = parts[0]; end < content.rows.length; end = parts[parts.length - 1].end) {
    parts.push({ first: end, end: pageEnd(content, end, pageHeight) });
  }
  return parts;
}

/** A heading goes to the next page with what stands under it, unless that would leave much of this one empty. */
function pageEnd<Row extends { depth: number }>(content: Rows<Row>, first: number, pageHeight: number) {
  const { rows, isHeading, rowHeight } = content;
  const heightOf = (place: number) => (typeof rowHeight === 'number' ? rowHeight : rowHeight[place]);
  let full = first;
  for (let room = pageHeight; full < rows.length && heightOf(full) <= room; full++) room -= heightOf(full);
  // A row that is higher than the page is cut.
  full = Math.max(full, first + 1);
  if (full >= rows.length) return rows.length;
  const isHeadingOf = (row: Row, next: Row) => isHeading(row) && (!isHeading(next) || next.depth > row.depth);
  let end = full;
  while (end > first && isHeadingOf(rows[end - 1], rows[end])) end--;
  return end > (first + full) / 2 ? end : full;
}
