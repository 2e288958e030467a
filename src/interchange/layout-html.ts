import { inBatches, type Steps } from '../basics/steps';
import { escapeHtml } from '../basics/texts';
import { formatShortDate } from '../basics/time';
import type { Schedule } from '../core/schedule/schedule';

export interface TextCell {
  text: string;
  /** How many columns it takes. */
  span: number;
}

export interface TextTable<Row> {
  head: readonly string[];
  rows: readonly Row[];
  cellsOf: (row: Row) => readonly TextCell[];
}

/** Hands on a web page with the rows that a layout shows of a project. */
export function* writeLayoutHtmlInSteps<Row>(
  schedule: Schedule,
  layoutName: string,
  { head, rows, cellsOf }: TextTable<Row>,
  onPart: (part: string) => void,
): Steps {
  const { projectCode, projectName, dataDate } = schedule;
  onPart(`<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<title>${escapeHtml(projectName || 'Layout')}</title>
<style>
body { font: 13px system-ui, sans-serif; }
table { border-collapse: collapse; }
th, td { border: 1px solid #bbb; padding: 2px 8px; text-align: left; }
</style>
</head>
<body>
<h3>${escapeHtml(`${projectCode} – ${projectName}`)}</h3>
<p>Data date ${formatShortDate(dataDate) || '—'} · ${escapeHtml(layoutName)} · visible rows</p>
<table>
`);
  const titles = head.map((text) => ({ text, span: 1 }));
  onPart(tableRow('th', titles));
  yield* inBatches(rows, (batch) => onPart(batch.map((row) => tableRow('td', cellsOf(row))).join('')));
  onPart(`</table>
</body>
</html>
`);
}

function tableRow(tag: 'th' | 'td', cells: readonly TextCell[]): string {
  const cell = ({ text, span }: TextCell) =>
    `<${tag}${span > 1 ? ` colspan="${span}"` : ''}>${escapeHtml(text)}</${tag}>`;
  return `<tr>${cells.map(cell).join('')}</tr>\n`;
}
