import { rememberedTogether } from '../../../../basics/remembered';
import type { Time } from '../../../../basics/time';
import type { ColorTone } from '../../chart-colors';
import type { Tone } from '../../tones';
import type { Widget } from '../../widget';
import type { WidgetContent } from '../widget-content';

/** A table of a dashboard as it is shown on screen and on paper. */
export interface ReportTable<Row> extends WidgetContent {
  columns: readonly ReportColumn<Row>[];
  rows: readonly (Row | ReportHeading)[];
  /** How many more there are than these. */
  leftOut?: number;
  /** The last line, set off from the others. */
  total?: Row;
  /** Tells its rows apart. */
  keyOf: (row: Row) => string;
}

/** Stands over the rows that follow it, across all columns. */
export interface ReportHeading {
  heading: string;
  /** When the time begins that these are about. */
  from: Time;
  /** How many rows belong below it, shown or not. */
  count: number;
}

export interface ReportColumn<Row> {
  id: string;
  head: string;
  /** Stands below the head. */
  headNote?: string;
  /** Names share the room that is left, and are cut where there is too little; figures and dates never are. */
  holds: 'name' | 'text' | 'date' | 'figure';
  cell: (row: Row) => ReportCell;
}

export type TableSort = NonNullable<Widget['sort']>;

export interface ReportCell {
  text: string;
  /** Stands in bold before the text: an Activity ID. */
  code?: string;
  tone?: Tone | undefined;
  /** The text is a state, with a mark that tells it without colour. */
  state?: { mark: string; tone: ColorTone };
  isCritical?: boolean;
}

/** The first rows of a list, where it has a limit. */
export function upTo<Row>(rows: readonly Row[], limit: number | undefined) {
  const shown = limit ? rows.slice(0, limit) : rows;
  return { rows: shown, leftOut: rows.length - shown.length };
}

export function isHeading<Row extends object>(row: Row | ReportHeading): row is ReportHeading {
  return 'heading' in row;
}

/** For each column the cell that needs the most room, so that a table of which only a part is drawn keeps its columns. */
export function longestCells<Row extends object>({ columns, rows }: ReportTable<Row>): ReportCell[] {
  return columns.map((column) => longestCell(rows, column));
}

const longestCell = rememberedTogether((rows: readonly object[], { holds, cell }: ReportColumn<never>): ReportCell => {
  let longest: ReportCell = { text: '' };
  if (holds === 'name') return longest;
  for (const row of rows) {
    const own = isHeading(row) ? longest : cell(row as never);
    if (lengthOf(own) > lengthOf(longest)) longest = own;
    // All dates are alike.
    if (holds === 'date' && lengthOf(longest) > 1) break;
  }
  return longest;
});

function lengthOf({ code = '', text }: ReportCell): number {
  return code.length + text.length;
}
