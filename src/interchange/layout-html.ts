/*
 * Turns a table with rows of any type into a web page, handed out in parts. Callbacks give the
 * cells of a row and whether it is struck out. The opening, the head row, the batches of rows and
 * the closing tags make a whole page only when joined in that order, after the generator has run
 * to its end.
 */
import { formatDay } from '../basics/dates';
import { inBatches, type Steps } from '../basics/steps';
import { projectTitle } from '../core/schedule/project-title';
import type { Schedule } from '../core/schedule/schedule';
import { html, type Markup } from './html';

export interface TextCell {
  text: string;
  /** How many columns it takes. */
  span: number;
}

export interface TextTable<Row> {
  head: readonly string[];
  rows: readonly Row[];
  /**
   * Each title in `head` takes one column, so the spans of a row have to add up to its length for
   * the columns to line up.
   */
  cellsOf: (row: Row) => readonly TextCell[];
  /** Whether a row is shown struck out. */
  isStruck: (row: Row) => boolean;
}

/** Hands on a web page with the rows that a layout shows of a project. */
export function* writeLayoutHtmlInSteps<Row>(
  schedule: Schedule,
  layoutName: string,
  { head, rows, cellsOf, isStruck }: TextTable<Row>,
  onPart: (part: string) => void,
): Steps {
  const { projectName, dataDate } = schedule;
  const write = ({ markup }: Markup) => onPart(markup);
  write(html`<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<title>${projectName || 'Layout'}</title>
<style>
body { font: 13px system-ui, sans-serif; }
table { border-collapse: collapse; }
th, td { border: 1px solid #bbb; padding: 2px 8px; text-align: left; }
.inactive { color: #666; text-decoration: line-through; }
</style>
</head>
<body>
<h3>${projectTitle(schedule)}</h3>
<p>Data date ${formatDay(dataDate) || '—'} · ${layoutName} · visible rows</p>
<table>
`);
  write(html`<tr>${head.map((title) => html`<th>${title}</th>`)}</tr>\n`);
  yield* inBatches(rows, (batch) => write(html`${batch.map((row) => tableRow(cellsOf(row), isStruck(row)))}`));
  write(html`</table>
</body>
</html>
`);
}

function tableRow(cells: readonly TextCell[], isStruck: boolean): Markup {
  // A span of 3 gives `colspan="3"`; a span of 1 is what HTML assumes anyway.
  const cell = ({ text, span }: TextCell) => html`<td${span > 1 ? html` colspan="${span}"` : null}>${text}</td>`;
  // The class is the one that the style sheet in the opening part strikes through.
  return html`<tr${isStruck ? html` class="inactive"` : null}>${cells.map(cell)}</tr>\n`;
}
