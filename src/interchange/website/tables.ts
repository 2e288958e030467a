import { inBatches, type Steps } from '../../basics/steps';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';
import { type Content, html, type Markup, type WriteMarkup } from '../html';
import { type OutlineElement, webSiteOutline } from './outline';

export interface PageColumn<Row> {
  head: Content;
  /** "num" for numbers, "whole" for what shall not be broken, "long" for sentences. */
  className?: string | undefined;
  cell: (row: Row) => Content;
}

/** A table of a few records. */
export function table<Row>(columns: readonly PageColumn<Row>[], rows: readonly Row[]): Markup {
  return html`<table>
${head(columns)}
<tbody>
${rows.map((row) => html`<tr>${cells(columns, row)}</tr>\n`)}</tbody>
</table>`;
}

interface OutlineTable {
  /** Its own look in the style sheet, which also holds the widths of its columns. */
  className: string;
  columns: readonly PageColumn<Activity>[];
  /** What the row of an activity is marked with. */
  attributes?: (activity: Activity) => Markup;
}

/** With more rows to a block, scrolling to the next one would be felt. */
const blockLength = 100;

/**
 * Writes a table of all activities under their WBS elements, in blocks. The style sheet has browsers lay out a block only
 * when it comes into view: a large project would otherwise take half a minute to open.
 */
export function* writeOutline(
  schedule: Schedule,
  { className, columns, attributes }: OutlineTable,
  write: WriteMarkup,
): Steps {
  const band = ({ label, depth }: OutlineElement) =>
    html`<tr class="band"><td colspan="${columns.length}" style="padding-left:${7 + 14 * depth}px"><span>${label}</span></td></tr>\n`;
  const activityRow = (activity: Activity) => html`<tr${attributes?.(activity)}>${cells(columns, activity)}</tr>\n`;
  const rows = webSiteOutline(schedule).flatMap((element) => [element, ...element.acts]);
  write(html`<table class="outline ${className}">\n${head(columns)}\n`);
  yield* inBatches(rows, (batch) => {
    for (let from = 0; from < batch.length; from += blockLength) {
      const block = batch.slice(from, from + blockLength).map((row) => ('acts' in row ? band(row) : activityRow(row)));
      write(html`<tbody style="--rows:${block.length}">\n${block}</tbody>\n`);
    }
  });
  write(html`</table>`);
}

function head<Row>(columns: readonly PageColumn<Row>[]): Markup {
  return html`<thead><tr>${columns.map(({ head, className }) => html`<th${classOf(className)}>${head}</th>`)}</tr></thead>`;
}

function cells<Row>(columns: readonly PageColumn<Row>[], row: Row): Markup[] {
  return columns.map(({ className, cell }) => html`<td${classOf(className)}>${cell(row)}</td>`);
}

function classOf(className: string | undefined): Markup | null {
  return className ? html` class="${className}"` : null;
}
