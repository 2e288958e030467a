import { changedFields, haveSame } from '../../basics/unchanged';
import { expenseAmountTitles } from '../cost/expenses';
import { cellText } from '../fields/column';
import { columnContext } from '../fields/column-context';
import { columnsById } from '../fields/columns';
import { dayHours, placeOfActivity } from '../schedule/lookups';
import { projectsDifferOnlyIn } from '../schedule/own-project';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import type { ActivityRowOptions, TableRow } from './activity-bands';

/**
 * The rows of a table after an edit that leaves them all in their places, as most keys typed into a field do. Null when
 * it may not, and the table is to be listed anew.
 */
export function rowsAfterEdit(
  rows: TableRow[],
  before: Schedule,
  after: Schedule,
  options: ActivityRowOptions,
): TableRow[] | null {
  const places = editedPlaces(before, after, options);
  if (places === null) return null;
  if (places.size === 0) return rows;
  const placeOf = placeReader(options);
  for (const place of places) if (placeOf(before, place) !== placeOf(after, place)) return null;
  return rows.map((row) =>
    row.kind === 'activity' && places.has(row.place) ? { ...row, activity: after.activities[row.place] } : row,
  );
}

/** What neither columns nor bands tell of. A field that is not named here lists the table anew. */
const untoldFields: ReadonlySet<keyof Schedule> = new Set([
  'projectCode',
  'projectName',
  'projectStatus',
  'eps',
  'strategicPriority',
  'obsId',
  'plannedStart',
  'mustFinishBy',
  'anticipatedStart',
  'anticipatedFinish',
  'projectDefaults',
  'projectSettings',
  'projectCodes',
  'projectCodeTypes',
  'resourceCodeTypes',
  'roles',
  'shifts',
  'curves',
  'costAccounts',
  'defaultCostAccountId',
  'obs',
  'expenseCategories',
  'riskMatrix',
  'originalBudget',
  'budgetChanges',
  'fundingSources',
  'funding',
  'spendingPlan',
  'periods',
  'financialPeriods',
  'earlierPlan',
  'sentXer',
  'sentBefore',
]);

/** More activities than this are listed anew as fast. */
const mostEdited = 100;

/** What columns read of a resource. What it costs and can deliver is not among it. */
const toldOfResources = ['id', 'code', 'name', 'type', 'calendarId'] as const;

/** What columns and bands read of a WBS element. Its budget is not among it. */
const toldOfWbs = ['id', 'parentId', 'code', 'name', 'seq', 'obsId'] as const;

/** What columns read of a calendar, but for its name, which is read by one of them alone. */
const toldOfCalendars = ['id', 'week', 'holidays', 'workdays', 'hoursPerDay'] as const;

type DecidingOptions = Pick<ActivityRowOptions, 'groupBy' | 'thenBy' | 'sort' | 'filters' | 'quickFilter'>;

/** The places of the activities that were edited themselves or in their assignments; null after any other change. */
function editedPlaces(before: Schedule, after: Schedule, options: DecidingOptions): ReadonlySet<number> | null {
  const places = new Set<number>();
  for (const field of changedFields(before, after)) {
    // Who answers for an activity is read by one column alone.
    if ((field === 'obs' || field === 'obsId') && decidingColumns(options).includes('obs')) return null;
    if (untoldFields.has(field)) continue;
    if (field === 'resources' && haveSame(toldOfResources, before.resources, after.resources)) continue;
    if (field === 'projects' && projectsDifferOnlyIn(untoldFields, before, after)) continue;
    if (field === 'wbs' && haveSame(toldOfWbs, before.wbs, after.wbs)) continue;
    if (field === 'calendars' && haveSame(toldOfCalendars, before.calendars, after.calendars)) {
      if (decidingColumns(options).includes('calendar')) return null;
      continue;
    }
    if (field === 'registers' && haveSameCosts(before.registers?.expenses, after.registers?.expenses)) continue;
    if (field !== 'activities' && field !== 'assignments') return null;
    const records = after[field];
    if (records.length !== before[field].length) return null;
    for (let i = 0; i < records.length && places.size <= mostEdited; i++) {
      const [old, record] = [before[field][i], records[i]];
      if (old === record) continue;
      if (field === 'activities') places.add(i);
      else
        for (const { activityId } of [old, record] as Schedule['assignments']) {
          const place = placeOfActivity(after.activities, activityId);
          if (place !== undefined) places.add(place);
        }
    }
  }
  return places.size <= mostEdited ? places : null;
}

/** Whether columns read the same of two lists of expenses. Of the other registers they read nothing. */
function haveSameCosts(before: readonly RegisterRow[] = [], after: readonly RegisterRow[] = []): boolean {
  const isSame = (old: RegisterRow, place: number) => {
    const { activityId, values } = after[place];
    if (old === after[place]) return true;
    return old.activityId === activityId && expenseAmountTitles.every((title) => old.values[title] === values[title]);
  };
  return before.length === after.length && before.every(isSame);
}

/** The ids of the columns by which activities are grouped, sorted and filtered. */
function decidingColumns({ groupBy, thenBy = [], sort, filters = [], quickFilter }: DecidingOptions): string[] {
  const rules = [...filters, ...(quickFilter ? [quickFilter] : [])].flatMap((filter) => filter.rules);
  return [groupBy, ...thenBy, ...[...sort, ...rules].map(({ field }) => field)];
}

/**
 * Gives all that decides where an activity stands and what its bands say of it, as one text. The Activity ID and the hours
 * of its day are part of it: they alone are read by the columns of other activities, which name their links with it.
 */
function placeReader(options: ActivityRowOptions) {
  const fields = decidingColumns(options);
  return (schedule: Schedule, place: number): string => {
    const columns = columnsById(schedule);
    const context = columnContext(schedule);
    const activity = schedule.activities[place];
    const { id, code, wbsId, start, finish, inactive } = activity;
    const values = fields.map((field) => {
      const column = columns.get(field);
      return column && [column.get(activity, context), cellText(column, activity, context)];
    });
    return JSON.stringify([
      id,
      code,
      dayHours(schedule, activity),
      wbsId,
      start,
      finish,
      inactive,
      options.findText ? activity.name : '',
      values,
    ]);
  };
}
