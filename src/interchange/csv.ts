import { inBatches, resultOf, type Steps } from '../basics/steps';
import { plainText } from '../basics/texts';
import type { Activity } from '../core/schedule/activity';
import { hasInactive } from '../core/schedule/counted';
import { wbsPathOf } from '../core/schedule/lookups';
import type { Schedule } from '../core/schedule/schedule';
import { formatXerDate, formatXerHours } from './xer/rows';

type CsvColumn = readonly [title: string, cell: (activity: Activity, schedule: Schedule) => string];

const columns: readonly CsvColumn[] = [
  ['Activity ID', ({ code }) => inertText(code)],
  ['Activity Name', ({ name }) => inertText(name)],
  ['WBS', ({ wbsId }, { wbs }) => inertText(wbsPathOf(wbs, wbsId))],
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

/** Only this table says in which unit its durations are. */
export const titlesInHours = columns.flatMap(([title]) => (title.endsWith(' (h)') ? title : []));

/** Stands behind the others where some activities are inactive. */
const activeColumn: CsvColumn = ['Active', ({ inactive }) => (inactive ? 'No' : 'Yes')];

/** The activities as a table for spreadsheets, with the same columns whatever the screen shows. */
export function writeScheduleCsv(schedule: Schedule): string {
  const parts: string[] = [];
  resultOf(writeScheduleCsvInSteps(schedule, (part) => parts.push(part)));
  return parts.join('');
}

/** The same in short steps, each of which hands on the next part of the text. */
export function* writeScheduleCsvInSteps(schedule: Schedule, onPart: (text: string) => void): Steps {
  const written = hasInactive(schedule) ? [...columns, activeColumn] : columns;
  const cellsOf = (activity: Activity) => written.map(([, cell]) => cell(activity, schedule));
  onPart(toCsv([written.map(([title]) => title)]));
  yield* inBatches(schedule.activities, (batch) => onPart(`\r\n${toCsv(batch.map(cellsOf))}`));
}

/** Rows of cells as text. Cells stand in quotation marks where they must, or as one is told. */
export function toCsv(rows: readonly (readonly string[])[], isQuoted = (cell: string) => /[",\n]/.test(cell)): string {
  const quoted = (cell: string) => (isQuoted(cell) ? `"${cell.replaceAll('"', '""')}"` : cell);
  return rows.map((row) => row.map(quoted).join(',')).join('\r\n');
}

/**
 * Where a spreadsheet could find a formula: at the start of a text and, as many split lines at semicolons, behind each of
 * them and behind each line break, which no quotation marks hold together then. An apostrophe that stands there already
 * is passed over, so that each text gets exactly the marks which reading takes away.
 */
const formulaStart = String.raw`(?:^(?=[\s']*[=+\-@])|(?<=[;\n])(?=(?:[^\S\n]|['"])*[=+\-@]))`;
const formulaStarts = new RegExp(formulaStart, 'g');
const guards = new RegExp(`${formulaStart}'`, 'g');

/** A text from anybody's file as a cell that no spreadsheet runs as a formula. */
export function inertText(text: string): string {
  return plainText(text).replace(formulaStarts, "'");
}

/** A text that `inertText` has made inert, as it was before. */
export function withoutGuard(cell: string): string {
  return cell.replace(guards, '');
}

/** Whether a spreadsheet would take a text for a formula. */
export function looksLikeFormula(text: string): boolean {
  return /^\s*[=+\-@]/.test(text);
}
