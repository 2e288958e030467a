import { distinctNames } from '../../basics/distinct-names';
import { entryOf } from '../../basics/grouping';
import { clamp } from '../../basics/numbers';
import { eachInSteps, type Steps, stages } from '../../basics/steps';
import type { Time } from '../../basics/time';
import { isCritical } from '../../core/engine/floats';
import {
  type Activity,
  type ActivityStep,
  type Constraint,
  durationTypeOf,
  isFixed,
  isSummaryLike,
  type Relationship,
} from '../../core/schedule/activity';
import { byId } from '../../core/schedule/lookups';
import { defaultScheduleOptions, type ScheduleOptions } from '../../core/schedule/options';
import { percentByDuration } from '../../core/schedule/percent-complete';
import type {
  CodeType,
  CodeValue,
  ExternalRelationship,
  Schedule,
  UdfDefinition,
  XerRow,
  XerTables,
} from '../../core/schedule/schedule';
import { projectCodeIn, rowsOf } from '../../core/schedule/xer-source';
import { compact, decoded, nonZero } from '../values';
import { unitsPercentIn } from './activity-units';
import type { CodeNames } from './code-names';
import {
  activityStatuses,
  activityTypes,
  codeScopes,
  constraintTypes,
  indicatorColors,
  linkTypes,
  percentTypes,
  progressDates,
  xerDurationTypes,
  xerLevelingPriorities,
  xerUserFieldTypes,
} from './codes';
import {
  areInOrder,
  firstDate,
  firstText,
  identified,
  inSequence,
  numberOf,
  parseXerDate,
  parseXerNumber,
  rowsBy,
  stripMemoHtml,
} from './rows';

/** What the activities of a project refer to. */
interface Surroundings {
  projectId: string;
  /** The ids of the WBS elements and calendars that were read; anything else is left out. */
  wbsIds: ReadonlySet<string>;
  calendarIds: ReadonlySet<string>;
  codeNames: CodeNames;
}

/** Texts by activity id, then by the name of their code type, field or topic. */
type TextsByActivity = Map<string, Map<string, string>>;

export function* readActivities(
  tables: XerTables,
  { projectId, wbsIds, calendarIds, codeNames }: Surroundings,
): Steps<Activity[]> {
  const [ofCodes, ofFields, ofMemos, ofTasks] = stages(
    ['TASKACTV', 'UDFVALUE', 'TASKMEMO', 'TASK'].map((table) => rowsOf(tables, table).length),
  );
  const codes = yield* ofCodes(readCodeAssignments(tables, projectId, codeNames));
  const userFields = yield* ofFields(readUserFields(tables));
  const notebooks = yield* ofMemos(readNotebooks(tables));
  const stepsOf = stepReader(tables);

  const rows = rowsOf(tables, 'TASK').filter((row) => row.proj_id === projectId);
  const activities: Activity[] = [];
  const read = (row: XerRow) => {
    const id = row.task_id;
    const activity = readTask(row);
    if (wbsIds.has(row.wbs_id)) activity.wbsId = row.wbs_id;
    if (calendarIds.has(row.clndr_id)) activity.calendarId = row.clndr_id;
    const ownCodes = codes.get(id);
    if (ownCodes) activity.codes = Object.fromEntries(ownCodes);
    const ownFields = userFields.get(id);
    if (ownFields) activity.userFields = Object.fromEntries(ownFields);
    const steps = stepsOf(id);
    if (steps) activity.steps = steps;
    const notebook = notebooks.get(id);
    if (notebook) activity.notebook = Object.fromEntries(notebook);
    activities.push(activity);
  };
  yield* ofTasks(eachInSteps(identified(rows, 'task_id'), read));
  return activities;
}

/** What the row of an activity says by itself. */
export function readTask(row: XerRow): Activity {
  const activity = readActivity(row);
  const priority = decoded(xerLevelingPriorities, row.priority_type);
  if (priority !== undefined && priority !== 3) activity.levelingPriority = priority;
  for (const [name, field] of progressDates) {
    const date = parseXerDate(row[field]);
    if (date !== null) activity[name] = date;
  }
  const secondary = readConstraint(row, 'cstr_type2', 'cstr_date2');
  if (secondary) activity.secondaryConstraint = secondary;
  const floatPath = nonZero(parseXerNumber(row.float_path));
  if (floatPath !== undefined) activity.floatPath = floatPath;
  const floatPathOrder = nonZero(parseXerNumber(row.float_path_order));
  if (floatPathOrder !== undefined) activity.floatPathOrder = floatPathOrder;
  return activity;
}

function readActivity(row: XerRow): Activity {
  const type = decoded(activityTypes, row.task_type) ?? 'task';
  const status = decoded(activityStatuses, row.status_code) ?? 'not-started';
  const isComplete = status === 'complete';
  let actualStart = parseXerDate(row.act_start_date);
  let actualFinish = parseXerDate(row.act_end_date);
  if (isComplete && (type === 'milestone' || type === 'finish-milestone')) {
    // P6 dates a milestone at its one end only; a complete activity is known by both.
    actualStart ??= actualFinish;
    actualFinish ??= actualStart;
  }
  const baselineStart = parseXerDate(row.target_start_date);
  const baselineFinish = parseXerDate(row.target_end_date);
  // Only files that others wrote name no type, and those give the percentage itself.
  const pctType = decoded(percentTypes, row.complete_pct_type) ?? 'physical';
  const physical = clamp(numberOf(row, 'phys_complete_pct'), 0, 100);
  const activity: Activity = {
    id: row.task_id,
    code: row.task_code ?? row.task_id,
    name: row.task_name ?? '',
    wbsId: null,
    type,
    status,
    percentComplete: isComplete ? 100 : 0,
    pctType,
    start: actualStart ?? plannedDate(row, status, 'early_start_date', 'restart_date') ?? baselineStart,
    finish: actualFinish ?? plannedDate(row, status, 'early_end_date', 'reend_date') ?? baselineFinish,
    baselineStart,
    baselineFinish,
    actualStart,
    actualFinish,
    lateStart: parseXerDate(row.late_start_date),
    lateFinish: parseXerDate(row.late_end_date),
    totalFloatHours: parseXerNumber(row.total_float_hr_cnt),
    freeFloatHours: parseXerNumber(row.free_float_hr_cnt),
    longestPath: row.driving_path_flag === 'Y',
    // Each file tells it of nearly all activities. Added below like the rarer fields, it would slow the reading down.
    durationType: decoded(xerDurationTypes, row.duration_type) ?? durationTypeOf({}),
    originalDurationHours: parseXerNumber(row.target_drtn_hr_cnt),
    remainingDurationHours: parseXerNumber(row.remain_drtn_hr_cnt),
    critical: false,
    calendarId: null,
    codes: {},
    constraint: readConstraint(row, 'cstr_type', 'cstr_date'),
  };
  readProgress(activity, row, physical);
  return activity;
}

/** Levelling leaves the early dates as they were. Of work that has not begun, P6 shows those that it has set. */
function plannedDate(row: XerRow, status: Activity['status'], early: string, remaining: string): Time | null {
  return status === 'not-started' ? firstDate(row, remaining, early) : firstDate(row, early, remaining);
}

function readConstraint(row: XerRow, typeField: string, dateField: string): Constraint | null {
  const type = decoded(constraintTypes, row[typeField]);
  return type ? { type, date: parseXerDate(row[dateField]) } : null;
}

/** Tells whether an activity is critical by the project's own definition, as a scheduling run would. */
export function criticalTest(
  stated: Partial<ScheduleOptions> | undefined,
  relationships: readonly Relationship[],
): (activity: Activity) => boolean {
  const options = { ...defaultScheduleOptions, ...stated };
  const linked = options.openEndsCritical ? relationships : [];
  const haveSuccessors = new Set(linked.map(({ predecessorId }) => predecessorId));
  const havePredecessors = new Set(linked.map(({ successorId }) => successorId));
  return (activity) => {
    if (isFixed(activity) || isSummaryLike(activity) || activity.inactive) return false;
    const { id, totalFloatHours, longestPath = false } = activity;
    const isOpenEnd = !haveSuccessors.has(id) || !havePredecessors.has(id);
    return isCritical(options, totalFloatHours ?? Number.NaN, longestPath, isOpenEnd);
  };
}

/** Gives the steps of an activity by its id; undefined when it has none. */
function stepReader(tables: XerTables): (activityId: string) => ActivityStep[] | undefined {
  const rows = rowsBy(identified(rowsOf(tables, 'TASKPROC'), 'proc_id'), 'task_id');
  return (activityId) => {
    const own = rows.get(activityId);
    return own && inSequence(own).map(readStep);
  };
}

function readStep(row: XerRow): ActivityStep {
  const done = row.complete_flag === 'Y' ? 100 : 0;
  return {
    id: row.proc_id ?? '',
    name: row.proc_name ?? '',
    weight: numberOf(row, 'proc_wt', 1),
    pct: numberOf(row, 'complete_pct', done),
  };
}

/** Steps may have come far before the work itself is recorded, which is at nothing till then. */
function readProgress(activity: Activity, row: XerRow, physical: number): void {
  const { pctType, status } = activity;
  if (physical > 0 && (pctType !== 'physical' || status === 'not-started')) activity.physicalPercent = physical;
  if (status !== 'in-progress') return;
  if (pctType === 'physical') activity.percentComplete = physical;
  else activity.percentComplete = pctType === 'units' ? unitsPercentIn(row) : percentByDuration(activity);
}

/**
 * The links into the activities of the project: those among them, and those from other projects of the file. They share the
 * text of the ids, which makes look-ups fast.
 */
export function* readRelationships(
  tables: XerTables,
  { projectId, activities }: Pick<Schedule, 'projectId' | 'activities'>,
): Steps<Links> {
  const known = byId(activities);
  const rows = rowsOf(tables, 'TASKPRED');
  const ids = areInOrder(rows, 'task_pred_id') ? null : new Set<string>();
  const relationships: Relationship[] = [];
  const externalRelationships: ExternalRelationship[] = [];
  // Looked for when first needed, as few files have any.
  let others: ReturnType<typeof activitiesElsewhere> | undefined;
  yield* eachInSteps(rows, (row) => {
    const successorId = known.get(row.task_id)?.id;
    if (successorId === undefined) return;
    const predecessorId = known.get(row.pred_task_id)?.id;
    if (predecessorId === undefined) others ??= activitiesElsewhere(tables, projectId);
    const other = predecessorId === undefined ? others?.get(row.pred_task_id) : undefined;
    const id = linkIdOf(row);
    if ((predecessorId === undefined && !other) || ids?.has(id)) return;
    ids?.add(id);
    const type = linkTypeOf(row);
    const lagHours = numberOf(row, 'lag_hr_cnt');
    if (other) externalRelationships.push({ id, ...other, successorId, type, lagHours });
    else relationships.push({ id, predecessorId: predecessorId!, successorId, type, lagHours });
  });
  return { relationships, externalRelationships };
}

type Links = Required<Pick<Schedule, 'relationships' | 'externalRelationships'>>;

const linkTypeOf = (row: XerRow) => decoded(linkTypes, row.pred_type) ?? 'FS';

/** The id of the link that a row tells of. */
export function linkIdOf(row: XerRow): string {
  return row.task_pred_id || `${row.pred_task_id}-${linkTypeOf(row)}-${row.task_id}`;
}

/** What links call the activities of the other projects in a file, by their ids. */
function activitiesElsewhere(tables: XerTables, projectId: string) {
  const codes = new Map(rowsOf(tables, 'PROJECT').map((row) => [row.proj_id, projectCodeIn(row)]));
  codes.delete(projectId);
  const names = new Map<string, Pick<ExternalRelationship, 'predecessorProject' | 'predecessorCode'>>();
  for (const row of rowsOf(tables, 'TASK')) {
    const predecessorProject = codes.get(row.proj_id);
    if (predecessorProject === undefined) continue;
    names.set(row.task_id, { predecessorProject, predecessorCode: row.task_code ?? row.task_id });
  }
  return names;
}

/** The activity code types of the project, with those that all projects share. */
export function readXerCodeTypes(tables: XerTables, projectId: string, names: CodeNames): CodeType[] {
  const values = rowsBy(identified(rowsOf(tables, 'ACTVCODE'), 'actv_code_id'), 'actv_code_type_id');
  return identified(rowsOf(tables, 'ACTVTYPE'), 'actv_code_type_id')
    .filter((row) => !row.proj_id || row.proj_id === projectId)
    .map(({ actv_code_type_id: id, actv_code_type_scope: scope }) =>
      compact<CodeType>({
        name: names.types.get(id)!,
        scope: decoded(codeScopes, scope),
        values: inSequence(values.get(id) ?? []).map((row) => readCodeValue(row, names)),
      }),
    );
}

function readCodeValue(row: XerRow, names: CodeNames): CodeValue {
  const { short_name: short, actv_code_name: name, color } = row;
  return compact<CodeValue>({
    value: names.values.get(row.actv_code_id)!.value,
    description: name && name !== short ? name : undefined,
    color: readColor(color),
  });
}

/** Six hexadecimal digits; black stands for no colour. */
function readColor(text = ''): string | undefined {
  return /^[\da-f]{6}$/i.test(text) && text !== '000000' ? `#${text.toLowerCase()}` : undefined;
}

function* readCodeAssignments(tables: XerTables, projectId: string, names: CodeNames): Steps<TextsByActivity> {
  const assignments: TextsByActivity = new Map();
  yield* eachInSteps(rowsOf(tables, 'TASKACTV'), (row) => {
    const code = names.values.get(row.actv_code_id);
    if (code && (!row.proj_id || row.proj_id === projectId)) put(assignments, row.task_id, code.type, code.value);
  });
  return assignments;
}

const activityFields = (tables: XerTables) =>
  identified(rowsOf(tables, 'UDFTYPE'), 'udf_type_id').filter((row) => row.table_name === 'TASK');

/** The names of the user fields of activities, by their id. */
export function userFieldNames(tables: XerTables): Map<string, string> {
  const fields = activityFields(tables);
  return distinctNames(
    fields.map((row) => ({ id: row.udf_type_id, name: firstText(row, 'udf_type_label', 'udf_type_name') })),
  );
}

export function readUserFieldDefinitions(tables: XerTables): UdfDefinition[] {
  const names = userFieldNames(tables);
  return activityFields(tables).map((row) => ({
    name: names.get(row.udf_type_id)!,
    type: decoded(xerUserFieldTypes, row.logical_data_type) ?? 'text',
  }));
}

/** What a row says of a user field, of whatever type that is. */
export function userFieldText(row: XerRow): string {
  return firstText(row, 'udf_text', 'udf_number') || (row.udf_date ?? '').slice(0, 10) || firstText(row, 'udf_code_id');
}

function* readUserFields(tables: XerTables): Steps<TextsByActivity> {
  const names = userFieldNames(tables);
  const fields: TextsByActivity = new Map();
  yield* eachInSteps(rowsOf(tables, 'UDFVALUE'), (row) => {
    const name = names.get(row.udf_type_id);
    if (name === undefined) return;
    const value = decoded(indicatorColors, row.udf_text) ?? userFieldText(row);
    if (value) put(fields, row.fk_id, name, value);
  });
  return fields;
}

export const topicName = (row: XerRow) => firstText(row, 'memo_type', 'memo_type_id');

/** Tells the notebook topic that a memo stands under. */
export function memoTopics(tables: XerTables): (memo: XerRow) => string {
  const topics = new Map(rowsOf(tables, 'MEMOTYPE').map((row) => [row.memo_type_id, topicName(row)]));
  return (memo) => topics.get(memo.memo_type_id) ?? 'Notes';
}

function* readNotebooks(tables: XerTables): Steps<TextsByActivity> {
  const topicOf = memoTopics(tables);
  const notebooks: TextsByActivity = new Map();
  yield* eachInSteps(rowsOf(tables, 'TASKMEMO'), (row) => {
    const text = stripMemoHtml(row.task_memo ?? '');
    if (text) put(notebooks, row.task_id, topicOf(row), text);
  });
  return notebooks;
}

function put(texts: TextsByActivity, activityId: string, name: string, value: string): void {
  entryOf(texts, activityId, () => new Map<string, string>()).set(name, value);
}
