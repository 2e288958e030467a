import { escapeHtml } from '../basics/texts';
import { formatShortDate } from '../basics/time';
import type { Schedule } from '../core/schedule/schedule';

export interface TextCell {
  text: string;
  /** How many columns it takes. */
  span: number;
}

export interface TextTable {
  head: readonly TextCell[];
  rows: readonly (readonly TextCell[])[];
}

/** A web page with the rows that a layout shows of a project. */
export function writeLayoutHtml(schedule: Schedule, layoutName: string, { head, rows }: TextTable): string {
  const { projectCode, projectName, dataDate } = schedule;
  return `<!doctype html>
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
${[tableRow('th', head), ...rows.map((cells) => tableRow('td', cells))].join('\n')}
</table>
</body>
</html>
`;
}

function tableRow(tag: 'th' | 'td', cells: readonly TextCell[]): string {
  const cell = ({ text, span }: TextCell) =>
    `<${tag}${span > 1 ? ` colspan="${span}"` : ''}>${escapeHtml(text)}</${tag}>`;
  return `<tr>${cells.map(cell).join('')}</tr>`;
}
