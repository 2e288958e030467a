import { formatDay, unclearOrder } from '../../basics/dates';
import { groupedBy } from '../../basics/grouping';
import { eachInSteps, type Steps } from '../../basics/steps';
import { plainText } from '../../basics/texts';
import { utcDayStart } from '../../basics/time';
import { mapActivities, withPatch } from '../edits/change-activities';
import { activityProjectCode, isMultiProject, memberCode, pathInProject } from '../merged-projects/members';
import { type Activity, makeActivity } from '../schedule/activity';
import { refusedCodes } from '../schedule/activity-ids';
import { byId, ownHoursPerDay, wbsPaths } from '../schedule/lookups';
import { memberRootId } from '../schedule/member-ids';
import { ownDataDate } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import type { ColumnContext, ColumnDef } from './column';
import { columnContext } from './column-context';
import { columnsById, columnsFor } from './columns';
import { columnsByTitles, unitUnder } from './sheet-titles';
import { applyCellValue, isEmptyCell, parseSheetDate, repeatsValue, type SheetValue } from './sheet-values';
import { plainWriting } from './sheet-writing';

export interface ActivityImportResult {
  schedule: Schedule;
  updated: number;
  added: number;
  /** Values that changed. */
  changes: number;
  /** The Activity IDs of rows that went to no activity, or why there was nothing to import. */
  skipped: string[];
  /** Titles that name no column. */
  unknownColumns: string[];
  /** Cells that changed nothing, as they could not be read or their activity cannot take them. */
  unreadable: string[];
}

/** Stands alone in the list of what was skipped. */
export const noIdColumn =
  'No Activity ID column: the first row must hold column titles such as Activity ID, Activity Name, Original Duration.';

interface ActivityImportOptions {
  /** Adds the activities that the project lacks. */
  addNew: boolean;
  /** Texts write 7.5 as "7,5". */
  hasDecimalCommas?: boolean;
}

/** Takes the rows of a sheet into the activities that they name by Activity ID, and on demand adds the missing ones. */
export function* importActivityRowsInSteps(
  schedule: Schedule,
  header: readonly SheetValue[],
  rows: readonly (readonly SheetValue[])[],
  { addNew, hasDecimalCommas = false }: ActivityImportOptions,
): Steps<ActivityImportResult> {
  const context = columnContext(schedule);
  const titles = header.map((title) => String(title ?? '').trim());
  const named = columnsByTitles(titles, columnsFor(schedule));
  const columns = named.map((one) => one?.column);
  const told = columns.map((column) => (column?.id === 'code' ? undefined : column));
  const result: ActivityImportResult = {
    schedule,
    updated: 0,
    added: 0,
    changes: 0,
    skipped: [],
    unknownColumns: titles.flatMap((title, index) => {
      if (title === '' || columns[index]) return [];
      return titles.indexOf(title) < index ? `${title} (repeated)` : title;
    }),
    unreadable: [],
  };
  const placeOf = (id: string) => columns.findIndex((column) => column?.id === id);
  const idPlace = placeOf('code');
  if (idPlace < 0) return { ...result, skipped: [noIdColumn] };
  const wbsPlace = placeOf('wbs');
  const cellOf = (row: readonly SheetValue[], place: number) => plainText(String(row[place] ?? '')).trim();
  const projectPlace = placeOf('project');
  const projectOf = (row: readonly SheetValue[]) => cellOf(row, projectPlace).toLowerCase();
  const codes = schedule.projects?.map(({ key }) => memberCode(schedule, key)) ?? [schedule.projectCode];
  const projects = new Set(codes.map((code) => code.toLowerCase()));
  // A project that is open alone may be called otherwise by now. But beside rows of its own, others are of other projects.
  const isToldApart = isMultiProject(schedule) || rows.some((row) => projects.has(projectOf(row)));
  const isOpen = (project: string) => project === '' || projects.has(project);
  const plainCell = plainWriting(rows, named, hasDecimalCommas);
  const target = activityFinder(schedule);
  const newActivity = activityMaker(schedule, wbsPlace >= 0);
  const changed = new Map<string, Activity>();
  const added = new Map<string, Activity>();
  yield* eachInSteps(rows, (row) => {
    const code = cellOf(row, idPlace);
    if (code === '') return;
    const project = isToldApart ? projectOf(row) : '';
    const key = `${project}\t${code}`;
    const found = added.get(key) ?? target(code, project);
    if (found === 'several' || (!found && !(addNew && isOpen(project)))) {
      result.skipped.push(code);
      return;
    }
    const before = found ? (changed.get(found.id) ?? found) : newActivity(code, cellOf(row, wbsPlace), project);
    const isNew = !found || added.has(key);
    const after = applyRow(before, cellsOfRow(row, told, plainCell, isNew), context, result);
    if (isNew) added.set(key, after);
    else if (after !== before) changed.set(after.id, after);
  });
  result.updated = changed.size;
  result.added = added.size;
  const updated = mapActivities(schedule, (activity) => changed.get(activity.id) ?? activity);
  result.schedule = added.size === 0 ? updated : { ...updated, activities: [...updated.activities, ...added.values()] };
  return result;
}

/** The activity with the cells of a row. */
function applyRow(
  before: Activity,
  cells: readonly Cell[],
  context: ColumnContext,
  result: ActivityImportResult,
): Activity {
  const { activity, edits, refused } = withCells(before, cells, context);
  result.unreadable.push(...refused.map((cell) => refusalOf(before, cell)));
  const changes = edits.filter(
    ({ column }) => column.set && column.get(activity, context) !== column.get(before, context),
  ).length;
  result.changes += changes;
  return changes > 0 ? activity : before;
}

interface Cell {
  column: ColumnDef;
  cell: SheetValue;
  /** As it stands in the table. */
  written: SheetValue;
}

/** Lists come back with only the news in them: where one of these is empty, nobody has said anything. */
const progressFields = ['pct', 'physicalPct', 'od', 'rd', 'actualStart', 'actualFinish', 'start', 'finish'];

/**
 * What the cells of a row say of their activity. Of those that cannot be edited, texts are looked at, as somebody may count on a
 * change. Figures, dates and formulas are worked out here, and differ in any older list.
 */
function cellsOfRow(
  row: readonly SheetValue[],
  columns: readonly (ColumnDef | undefined)[],
  plainCell: (cell: SheetValue, place: number) => SheetValue,
  isNew = false,
): Cell[] {
  return columns.flatMap((column, place): Cell[] => {
    const cell = row[place];
    if (!column || cell === undefined || !(column.set || holdsTexts(column))) return [];
    // A new activity has nothing to be cleared yet: where its row is empty, the usual values stay.
    const isSilent = isNew || !column.set || progressFields.includes(column.id);
    return isSilent && isEmptyCell(cell) ? [] : [{ column, cell: plainCell(cell, place), written: cell }];
  });
}

function holdsTexts({ type, group }: ColumnDef): boolean {
  return (type === 'text' || type === 'enum') && group !== 'User Defined Fields';
}

const constraintFields = ['constraint', 'constraintDate'];

/**
 * The activity with several cells, and which of these it cannot take. A cell that repeats what the activity held before is
 * no edit: it would undo what an edited cell beside it has changed.
 */
function withCells(
  before: Activity,
  cells: readonly Cell[],
  context: ColumnContext,
): { activity: Activity; edits: Cell[]; refused: Cell[] } {
  let activity = before;
  const edits = cells.filter(({ column, cell }) => !repeatsValue(before, column, cell, context));
  const isConstrained = edits.some(({ column }) => constraintFields.includes(column.id));
  /** Tells whether the activity can take a cell. */
  const take = ({ column, cell }: Cell) => {
    const patch = applyCellValue(activity, column, cell, context);
    // A start brings a constraint with it, unless the row itself gives one.
    const kept = column.id === 'start' && isConstrained ? { constraint: activity.constraint } : {};
    const next = patch ? withPatch(activity, { ...patch, ...kept }) : activity;
    if (column.get(next, context) !== column.get(activity, context)) activity = next;
    return patch !== null;
  };
  const inTurn = edits.toSorted((a, b) => turnOf(a) - turnOf(b));
  for (const edit of inTurn) take(edit);
  // A cell may need one that stands behind it, as the date of a constraint needs the constraint; or that one may have
  // changed its value as well, as the original duration does with the remaining one.
  const unfit = new Set(
    inTurn.filter((edit) => !repeatsValue(activity, edit.column, edit.cell, context) && !take(edit)),
  );
  if (edits.some((edit) => isActualDate(edit) && isOtherDay(activity, edit, context))) {
    const others = cells.filter((cell) => !isActualDate(cell));
    const taken = withCells(before, others, context);
    return { ...taken, refused: [...edits.filter(isActualDate), ...taken.refused] };
  }
  return { activity, edits, refused: edits.filter((edit) => unfit.has(edit)) };
}

function isActualDate({ column: { id, type } }: Cell): boolean {
  return type === 'date' && id.startsWith('actual');
}

/** Whether a date did not hold: an actual start after the finish beside it makes way for one that nobody has told. */
function isOtherDay(activity: Activity, { column, cell }: Cell, context: ColumnContext): boolean {
  const date = parseSheetDate(cell);
  return date !== null && date.day !== utcDayStart(Number(column.get(activity, context)));
}

/**
 * A percentage is one of the durations beside it. An actual date says more than that, which would take it back. Of work that
 * has begun, the start beside it is no wish for the plan. A constraint takes the date that the activity has by then. What cannot
 * be edited is held against all that the others have led to.
 */
function turnOf(cell: Cell): number {
  const { id, type, set } = cell.column;
  if (!set) return 5;
  if (constraintFields.includes(id)) return 4;
  if (type !== 'date') return type === 'percent' ? 1 : 0;
  return isActualDate(cell) ? 2 : 3;
}

function refusalOf({ code }: Activity, { column, cell, written }: Cell): string {
  if (isEmptyCell(written)) return `${code}, ${column.label}: (empty)`;
  const question = String(cell).endsWith(unclearOrder) ? unclearOrder : '';
  const told = written instanceof Date ? formatDay(written.getTime()) : written;
  return `${code}, ${column.label}: ${told}${question}`;
}

/** Finds activities by Activity ID. Projects opened as one may share some, so there the Project ID counts too, in small letters. */
function activityFinder(schedule: Schedule): (code: string, project: string) => Activity | 'several' | undefined {
  // Cells come without blanks at their ends.
  const byCode = groupedBy(schedule.activities, (activity) => plainText(activity.code).trim());
  return (code, project) => {
    const named = byCode.get(code) ?? [];
    const isOwn = (activity: Activity) => activityProjectCode(schedule, activity).toLowerCase() === project;
    const found = project === '' ? named : named.filter(isOwn);
    return found.length > 1 ? 'several' : found[0];
  };
}

/** Makes the activities that a sheet adds, in the WBS node that the sheet names, else in the first one. */
function activityMaker(schedule: Schedule, hasWbs: boolean): (code: string, wbs: string, project: string) => Activity {
  const nodes = new Map([...wbsPaths(schedule.wbs)].map(([id, path]) => [path.toLowerCase(), id]));
  const { projects = [] } = schedule;
  const bands = new Map(projects.map(({ key }) => [memberCode(schedule, key).toLowerCase(), memberRootId(key)]));
  const usual = hasWbs ? null : (schedule.wbs[0]?.id ?? null);
  // A list from a window with other projects open has the Project ID in front, or lacks it.
  const nodeAt = (path: string, project: string) =>
    (bands.has(project) ? nodes.get(`${project}.${path.toLowerCase()}`) : undefined) ??
    nodes.get(path.toLowerCase()) ??
    nodes.get(pathInProject(path, schedule.projectCode));
  return (code, wbs, project) => {
    const wbsId = (hasWbs && nodeAt(wbs, project)) || (bands.get(project) ?? usual);
    const dataDate = ownDataDate(schedule, { wbsId });
    const hours = 5 * ownHoursPerDay(schedule, { wbsId });
    return makeActivity({
      code,
      name: code,
      wbsId,
      start: dataDate,
      finish: dataDate,
      originalDurationHours: hours,
      remainingDurationHours: hours,
    });
  };
}

export interface PasteResult {
  schedule: Schedule;
  /** Cells that their activities took, and how many activities these are. */
  changes: number;
  updated: number;
  /** The labels of target columns that cannot be edited. */
  readOnly: string[];
  /** Cells that changed nothing: unreadable ones, those that their activity cannot take, and Activity IDs in use. */
  unreadable: string[];
}

/** Writes a block of cells into activities and columns, both in the order given. Titles above it may name units. */
export function pasteCellBlock(
  schedule: Schedule,
  activityIds: readonly string[],
  columnIds: readonly string[],
  block: readonly (readonly SheetValue[])[],
  titles: readonly string[] = [],
): PasteResult {
  const context = columnContext(schedule);
  const activities = byId(schedule.activities);
  const columns = columnIds.map((id) => columnsById(schedule).get(id));
  const plainCell = plainWriting(
    block,
    columns.map((column, place) => column && { column, unit: unitUnder(titles[place] ?? '', column) ?? '' }),
  );
  const refused = refusedCodes(schedule.activities, pastedCodes(activityIds, columnIds.indexOf('code'), block));
  const result: PasteResult = { schedule, changes: 0, updated: 0, readOnly: [], unreadable: [] };
  const changed = new Map<string, Activity>();
  const editable = columns.map((column) => (column?.set ? column : undefined));
  activityIds.slice(0, block.length).forEach((id, index) => {
    const before = changed.get(id) ?? activities.get(id);
    if (!before) return;
    const cells = cellsOfRow(block[index], editable, plainCell);
    const usedCode = refused.has(id) ? cells.find(({ column }) => column.id === 'code') : undefined;
    const free = cells.filter((one) => one !== usedCode);
    const { activity, edits, refused: unfit } = withCells(before, free, context);
    // A text that is there already counts as pasted, but not nothing over nothing.
    const taken = free.filter((one) => one.cell !== '' || edits.includes(one)).length - unfit.length;
    result.changes += taken;
    if (taken > 0) result.updated++;
    if (usedCode) result.unreadable.push(`${refusalOf(before, usedCode)} is already used`);
    result.unreadable.push(...unfit.filter(({ cell }) => cell !== '').map((one) => refusalOf(before, one)));
    changed.set(id, activity);
  });
  const isPastedInto = (place: number) => block.some((row) => place < row.length);
  result.readOnly = columns.flatMap((column, place) =>
    column && !column.set && isPastedInto(place) ? column.label : [],
  );
  result.schedule = mapActivities(schedule, (activity) => changed.get(activity.id) ?? activity);
  return result;
}

/** The Activity IDs in one column of a block, by the activity that each is for. */
function pastedCodes(
  activityIds: readonly string[],
  place: number,
  block: readonly (readonly SheetValue[])[],
): Map<string, string> {
  const codes = activityIds.map((id, index) => [id, String(block[index]?.[place] ?? '').trim()] as const);
  return new Map(codes.filter(([, code]) => code !== ''));
}
