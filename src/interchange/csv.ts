import type { Activity } from '../core/schedule/activity';
import { byId } from '../core/schedule/lookups';
import type { Schedule } from '../core/schedule/schedule';
import { formatXerDate, formatXerHours } from './xer/rows';

const columns: readonly (readonly [title: string, cell: (activity: Activity, schedule: Schedule) => string])[] = [
  ['Activity ID', ({ code }) => inertText(code)],
  ['Activity Name', ({ name }) => inertText(name)],
  ['WBS', ({ wbsId }, { wbs }) => inertText(byId(wbs).get(wbsId ?? '')?.code ?? '')],
  ['Type', ({ type }) => type],
  ['Status', ({ status }) => status],
  ['% Complete', ({ percentComplete }) => String(percentComplete)],
  ['Start', ({ start }) => formatXerDate(start)],
  ['Finish', ({ finish }) => formatXerDate(finish)],
  ['Baseline Start', ({ baselineStart }) => formatXerDate(baselineStart)],
  ['Baseline Finish', ({ baselineFinish }) => formatXerDate(baselineFinish)],
  ['Late Start', ({ lateStart }) => formatXerDate(lateStart)],
  ['Late Finish', ({ lateFinish }) => formatXerDate(lateFinish)],
  ['Total Float (h)', ({ totalFloatHours }) => formatXerHours(totalFloatHours)],
  ['Free Float (h)', ({ freeFloatHours }) => formatXerHours(freeFloatHours)],
  ['Critical', ({ critical }) => (critical ? 'Yes' : 'No')],
  ['Original Duration (h)', ({ originalDurationHours }) => formatXerHours(originalDurationHours)],
  ['Remaining Duration (h)', ({ remainingDurationHours }) => formatXerHours(remainingDurationHours)],
];

/** The activities as a table for spreadsheets, with the same columns whatever the screen shows. */
export function writeScheduleCsv(schedule: Schedule): string {
  const rows = schedule.activities.map((activity) => columns.map(([, cell]) => cell(activity, schedule)));
  return toCsv([columns.map(([title]) => title), ...rows]);
}

function toCsv(rows: readonly (readonly string[])[]): string {
  const quoted = (cell: string) => (/[",\n]/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell);
  return rows.map((row) => row.map(quoted).join(',')).join('\r\n');
}

/** A text from anybody's file as a cell that no spreadsheet runs as a formula; of control characters, line feeds stay. */
function inertText(text: string): string {
  const plain = text.replaceAll('\r\n', '\n').replace(/[^\P{Cc}\n]+/gu, ' ');
  return /^\s*[=+\-@]/.test(plain) ? `'${plain}` : plain;
}
