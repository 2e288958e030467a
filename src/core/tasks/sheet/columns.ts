import type { Time } from '../../../basics/time';
import type { RowRef } from '../../edits/row-places';
import { type ColumnDef, cellText, isMoney } from '../../fields/column';
import { columnContext } from '../../fields/column-context';
import { columnsById } from '../../fields/columns';
import { type Activity, hoursDone } from '../../schedule/activity';
import { fieldToday } from '../../schedule/field-names';
import { ownHoursPerDay } from '../../schedule/lookups';
import type { InProject } from '../../schedule/own-project';
import { physicalPercentOf } from '../../schedule/percent-complete';
import type { Schedule } from '../../schedule/schedule';
import { lagHoursPerDay } from '../cells/predecessors';
import { shownTexts, type TaskFieldKey, taskModeNames } from '../cells/shown-texts';
import { formatWeekdayDateOrNA } from '../texts/date-text';
import { predecessorText } from '../texts/predecessor-text';
import { taskTypeOf } from '../work/task-type';
import { durationCellText, formatCurrency, formatWorkHours, varianceDaysText } from './cell-texts';
import { constraintTypeNames, taskTypeNames } from './labels';
import type { MspColumn, MspFigures, MspSheetContext, MspSheetRow } from './records';

/** A column of the catalogue, or the one of a custom field ("udf:" and its name). */
export function columnByKey(key: string): MspColumn | undefined {
  return key.startsWith(customFieldKey) ? udfColumn(key.slice(customFieldKey.length)) : mspColumnMap.get(key);
}

const customFieldKey = 'udf:';

/** The column of a custom field. It shows what the activity table of the P6 layout does, with dates and money as they are here. */
export function udfColumn(name: string): MspColumn {
  const [text] = ofTask((task, { s, cur }) => {
    const field = customFieldOf(s, name);
    const value = field?.get(task, columnContext(s));
    if (!field || value == null) return '';
    if (typeof value === 'number' && field.type === 'date') return formatWeekdayDateOrNA(value);
    return typeof value === 'number' && isMoney(field)
      ? formatCurrency(value, cur)
      : cellText(field, task, columnContext(s));
  });
  return { key: customFieldKey + name, label: name, width: 110, text, udf: name };
}

/**
 * The columns that a project has among some that are kept, custom fields under their names of today. A table may know one by
 * several names, of which other projects need the others: it is there once.
 */
export function columnsIn(schedule: Schedule, kept: readonly MspColumn[]): MspColumn[] {
  const shown = new Set<string>();
  return kept.flatMap((column) => {
    const { key, udf } = column;
    const keyToday = fieldToday(schedule, key);
    if (shown.has(keyToday) || (udf !== undefined && !customFieldOf(schedule, udf))) return [];
    shown.add(keyToday);
    return keyToday === key ? column : { ...columnByKey(keyToday)!, key };
  });
}

/** A custom field as the columns of the P6 layout have it; none when neither the project nor a task knows its name. */
export function customFieldOf(schedule: Schedule, name: string): ColumnDef | undefined {
  return columnsById(schedule).get(`user:${name}`);
}

/** The record that a row stands for; null for group headings and the project. */
export function recordOfRow({ kind, id }: MspSheetRow): RowRef | null {
  return id === null ? null : { kind: kind === 'wbs' ? 'wbs' : 'activity', id };
}

type CellText = MspColumn['text'];

const dates = { holds: 'dates' } as const;
const numbers = { holds: 'numbers' } as const;
const right = { align: 'right', ...numbers } as const;
const centred = { align: 'center' } as const;

/** All columns but those of custom fields, in the order in which they are offered. */
export const mspColumns: readonly MspColumn[] = [
  column('id', 'ID', 38, (row, { rowNo }) => numberOf(row, rowNo, '0'), right),
  // The sheet draws signs in place of the texts of these two.
  column('ind', 'ⓘ', 26, () => '', centred),
  column('mode', 'Task Mode', 34, ...typed('mode', () => taskModeNames.auto, centred)),
  column('name', 'Task Name', 260, ...typed('name', ({ name = '' }) => name, { editSummary: true })),
  column('duration', 'Duration', 76, ...typed('duration', summaryDuration, numbers)),
  column('start', 'Start', 96, ...typed('start', date('start'), dates)),
  column('finish', 'Finish', 96, ...typed('finish', date('finish'), dates)),
  column('pred', 'Predecessors', 100, ...links('preds', 'predecessorId', { edit: 'pred' })),
  column('succ', 'Successors', 100, ...links('succs', 'successorId')),
  column('res', 'Resource Names', 150, ...ofTask((task, { resNames }) => resNames(task.id), { edit: 'res' })),
  column('pct', '% Comp.', 62, ...typed('pct', ({ fig }) => percent(fig.pct), right)),
  column('physPct', 'Phys. % Comp.', 70, ...ofTask((task) => percent(physicalPercentOf(task) ?? 0), right)),
  column('actualStart', 'Act. Start', 96, ...typed('actualStart', date('actualStart'), dates)),
  column('actualFinish', 'Act. Finish', 96, ...typed('actualFinish', date('actualFinish'), dates)),
  column('actualDur', 'Act. Dur.', 72, hours(hoursBehind), numbers),
  column('remDur', 'Rem. Dur.', 72, ...typed('remDuration', hours(summaryHoursLeft), numbers)),
  column('lateStart', 'Late Start', 96, ...taskDate((task) => task.lateStart)),
  column('lateFinish', 'Late Finish', 96, ...taskDate((task) => task.lateFinish)),
  column('freeSlack', 'Free Slack', 74, ...slack((task) => task.freeFloatHours)),
  column('totalSlack', 'Total Slack', 74, ...slack((task) => task.totalFloatHours)),
  column('baselineStart', 'Baseline Start', 96, date('baselineStart'), dates),
  column('baselineFinish', 'Baseline Finish', 96, date('baselineFinish'), dates),
  column('startVar', 'Start Var. (days\u00a0late)', 108, variance('start', 'baselineStart'), numbers),
  column('finishVar', 'Finish Var. (days\u00a0late)', 108, variance('finish', 'baselineFinish'), numbers),
  column('cost', 'Total Cost', 96, ...money((fig) => fig.cost)),
  column('baselineCost', 'Baseline', 96, ...money((fig) => fig.baselineCost)),
  column('costVar', 'Variance', 90, ...money((fig) => fig.cost - fig.baselineCost)),
  column('actualCost', 'Actual', 90, ...money((fig) => fig.actualCost)),
  column('remainingCost', 'Remaining', 90, ...money((fig) => fig.remainingCost)),
  column('work', 'Work', 80, ...work((fig) => fig.work)),
  column('baselineWork', 'Baseline Work', 86, ...work((fig) => fig.baselineWork)),
  column('workVar', 'Work Variance', 86, ...work((fig) => fig.work - fig.baselineWork)),
  column('actualWork', 'Actual Work', 80, ...work((fig) => fig.actualWork)),
  column('remainingWork', 'Remaining Work', 90, ...work((fig) => fig.remainingWork)),
  column('pctWork', '% W. Comp.', 70, ({ fig }) => percent(shareOfWork(fig)), right),
  column('deadline', 'Deadline', 96, ...typed('deadline', undefined, dates)),
  column('priority', 'Priority', 56, ...typed('priority', () => '500', right)),
  column('constraintType', 'Constraint Type', 140, ...ofTask(constraintName)),
  column('constraintDate', 'Constraint Date', 96, ...taskDate((task) => task.constraint?.date)),
  column('critical', 'Critical', 56, ...ofTask(({ critical }) => (critical ? 'Yes' : 'No'))),
  column('type', 'Type', 96, ...ofTask((task) => taskTypeNames[taskTypeOf(task)])),
  column('outline', 'Outline Number', 70, (row, { outline }) => numberOf(row, outline, '0')),
  column('wbs', 'WBS', 70, (row, { outline }) => numberOf(row, outline)),
  column('code', 'Activity ID', 90, ...ofTask(({ code }) => code)),
  column('calendar', 'Task Calendar', 110, ...ofTask(calendarText)),
  column('notes', 'Notes', 180, ...typed('notes')),
  column('uid', 'Unique ID', 64, ...ofTask(({ mspUid }) => String(mspUid ?? ''), right)),
  column('active', 'Active', 50, ...ofTask(({ inactive }) => (inactive ? 'No' : 'Yes'))),
  column('bcws', 'BCWS', 90, ...money((fig) => fig.bcws)),
  column('bcwp', 'BCWP', 90, ...money((fig) => fig.bcwp)),
  column('acwp', 'ACWP', 90, ...money((fig) => fig.actualCost)),
  column('sv', 'SV', 86, ...money((fig) => fig.bcwp - fig.bcws)),
  column('cv', 'CV', 86, ...money((fig) => fig.bcwp - fig.actualCost)),
  column('eac', 'EAC (by CPI)', 96, ...money(estimateAtCompletion)),
  column('bac', 'BAC', 96, ...money((fig) => fig.bac)),
  column('vac', 'VAC (by CPI)', 90, ...money((fig) => fig.bac - estimateAtCompletion(fig))),
];

const mspColumnMap: ReadonlyMap<string, MspColumn> = new Map(mspColumns.map((one) => [one.key, one]));

type CellOptions = Pick<MspColumn, 'align' | 'holds' | 'edit' | 'editSummary'>;

function column(key: string, label: string, width: number, text: CellText, more?: CellOptions | undefined): MspColumn {
  return { key, label, width, text, ...more };
}

/** The cell of a field that can be typed into on the rows of tasks. */
function typed(edit: TaskFieldKey, others: CellText = () => '', more?: CellOptions): [CellText, CellOptions] {
  const text: CellText = (row, context) =>
    row.a ? shownTexts[edit](row.a, ownHoursPerDay(context.s, row.a)) : others(row, context);
  return [text, { ...more, edit }];
}

/** The text of a cell that is empty on all rows but those of tasks. */
function ofTask(
  text: (task: Activity, context: MspSheetContext) => string,
  more?: CellOptions,
): [CellText, CellOptions | undefined] {
  return [({ a }, context) => (a ? text(a, context) : ''), more];
}

function taskDate(time: (task: Activity) => Time | null | undefined) {
  return ofTask((task) => formatWeekdayDateOrNA(time(task)), dates);
}

/** What is done has none, and of what was never scheduled nobody knows it. */
function slack(amount: (task: Activity) => number | null | undefined) {
  return ofTask((task, context) => {
    const hours = amount(task);
    return hours == null ? '' : durationCellText(hours, context, task);
  }, numbers);
}

type DateFigure = 'start' | 'finish' | `${'actual' | 'baseline'}${'Start' | 'Finish'}`;

/** Only a task without a date says so. */
function date(field: DateFigure): CellText {
  return ({ a, fig }) => (a || fig[field] !== null ? formatWeekdayDateOrNA(fig[field]) : '');
}

function variance(current: DateFigure, baseline: DateFigure): CellText {
  return (row, context) => varianceDaysText(row.fig[current], row.fig[baseline], context, ownerOf(row));
}

function money(amount: (figures: MspFigures) => number): [CellText, typeof right] {
  return [({ fig }, { cur }) => ifKnown(amount(fig), (value) => formatCurrency(value, cur)), right];
}

function work(amount: (figures: MspFigures) => number): [CellText, typeof right] {
  return [({ fig }) => ifKnown(amount(fig), formatWorkHours), right];
}

function ifKnown(amount: number, text: (amount: number) => string): string {
  return Number.isNaN(amount) ? '' : text(amount);
}

function hours(amount: (row: MspSheetRow) => number | null): CellText {
  return (row, context) => durationCellText(amount(row), context, ownerOf(row));
}

function percent(value: number): string {
  return `${Math.round(value)}%`;
}

/** The task ID or the outline number of a row; group headings have none. */
function numberOf(row: MspSheetRow, read: (record: RowRef) => number | string | undefined, ofProject = ''): string {
  const record = recordOfRow(row);
  return row.kind === 'project' ? ofProject : String((record && read(record)) ?? '');
}

function shareOfWork({ work, actualWork }: MspFigures): number {
  return work > 0 ? (actualWork / work) * 100 : 0;
}

function summaryDuration(row: MspSheetRow, context: MspSheetContext): string {
  const { start, durationH } = row.fig;
  return start === null ? '' : durationCellText(durationH, context, ownerOf(row));
}

/** What tells the project of a row. Of several that are open as one, the row of the whole goes by the first. */
function ownerOf({ a, id, projectId }: MspSheetRow): InProject & Pick<Partial<Activity>, 'elapsed'> {
  return a ?? { wbsId: id, projectId };
}

/** The links at one end of a task, by the task IDs at their other end. One from outside the outline has none. */
function links(side: 'preds' | 'succs', otherEnd: 'predecessorId' | 'successorId', more?: CellOptions) {
  return ofTask((task, context) => {
    const { s } = context;
    const texts = context[side](task.id).flatMap((link) => {
      const row = context.rowNo({ kind: 'activity', id: link[otherEnd] });
      if (row === undefined) return [];
      const isInto = otherEnd === 'predecessorId';
      return predecessorText(link, row, isInto ? ownHoursPerDay(s, task) : lagHoursPerDay(s, link.successorId));
    });
    return texts.join(',');
  }, more);
}

function hoursBehind({ a, fig }: MspSheetRow): number {
  return a ? hoursDone(a) : (fig.durationH * fig.pct) / 100;
}

function summaryHoursLeft({ fig }: MspSheetRow): number {
  return (fig.durationH * (100 - fig.pct)) / 100;
}

function constraintName({ constraint }: Activity): string {
  return constraintTypeNames[constraint?.type ?? 'asap'];
}

function calendarText({ calendarId }: Activity, { calName }: MspSheetContext): string {
  return calendarId === null ? 'None' : (calName(calendarId) ?? '');
}

/** What the project will cost if the rest costs as much for what it earns as the work so far. */
function estimateAtCompletion({ bac, actualCost, bcwp, cost }: MspFigures): number {
  return bcwp <= 0 ? cost : (bac * actualCost) / bcwp;
}
