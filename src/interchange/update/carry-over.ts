import { without } from '../../basics/pairs';
import { resultOf } from '../../basics/steps';
import { mapRegister } from '../../core/edits/registers';
import { mergeRole } from '../../core/edits/roles';
import { withSettledProgress } from '../../core/edits/settled-progress';
import { withWorkMarks } from '../../core/edits/work-marks';
import { type Renames, repointed, withAccountId } from '../../core/merged-projects/repointed';
import { bookedTo } from '../../core/schedule/cost-accounts';
import type { Counterparts } from '../../core/schedule/counterparts';
import { byId, findActivity, isFromMsProject } from '../../core/schedule/lookups';
import { namesAfterUpdate } from '../../core/schedule/names-in-files';
import { withIdleUnmarked } from '../../core/schedule/run-marks';
import type { ExternalRelationship, RegisterRow, Schedule } from '../../core/schedule/schedule';
import { xerSourceOf } from '../../core/schedule/xer-source';
import { compact, nonEmpty } from '../values';
import { sameExternalLinks } from '../xer/external-links';
import { asComparedWith } from './answered-issue';
import { asIssueInSteps } from './back-from-msp';
import { withClosedPeriods } from './closed-periods';
import { codesAsInFile, withCodesAsCalled, withTypesAsOpen } from './code-renames';
import { enteredRecords } from './entered';
import { withAddedWorkGoneOn } from './entered-assignments';
import { withBaselinesKept } from './kept-baselines';
import { issuesInP6InSteps } from './known-in-p6';
import { dataDateOfHere } from './late-data-date';
import { joinRecords, withoutUnused } from './renames';
import { settledFields } from './settle';
import { withWorkOfHereJoined } from './work-of-here';

/** What is that of the newer issue, unless its own rule says otherwise. */
const ofFile: ReadonlySet<keyof Schedule> = new Set([
  'projectId',
  'projectCode',
  'projectName',
  'dataDate',
  'noStatusDate',
  'idleStatusDate',
  'earlierPlan',
  'relationships',
  'defaultCalendarId',
  'sourceXer',
  'sentXer',
  'sentBefore',
  'sourceFormat',
  'calledInFile',
  'namedByFiles',
  'keptDataDate',
]);

export interface ProjectUpdate {
  schedule: Schedule;
  /** The activities of the open project in the updated one. */
  successors: Counterparts;
  /** Whether the dates of the file know nothing of some links. */
  wantsRun: boolean;
}

/**
 * A newer issue of a schedule with all that the open project has and the file lacks: what was added here, baselines, registers,
 * stored periods, options and so on. What these say of an activity goes to the same activity in the file.
 */
export function withCarriedOver(project: Schedule, newFile: Schedule, knownInP6?: Schedule[]): Schedule {
  return updateOf(project, newFile, knownInP6).schedule;
}

/** The same, and what became of each activity. */
export function updateOf(
  project: Schedule,
  newFile: Schedule,
  knownInP6 = resultOf(issuesInP6InSteps(project, newFile)),
): ProjectUpdate {
  const file = resultOf(asIssueInSteps(project, withTypesAsOpen(newFile, project)));
  const withCodesOfFile = codesAsInFile(project, file);
  const open = withCodesOfFile(project);
  const imported = withCodesAsCalled(file, open);
  const older = knownInP6.map((issue) => withCodesAsCalled(withCodesOfFile(issue), open));
  const newer = mapRegister(imported, 'expenses', (expense) =>
    withAccountId(expense, imported, (id) => id ?? undefined),
  );
  const { to, dictionaries, answered, added } = joinRecords(open, older, newer);
  const { sourceXer, sourceFormat, p6Source, ...own } = repointed(withoutExpensesOfGone(open, to), to);
  if (isFromMsProject(imported)) {
    // Such a file always tells these; it is the usual choice that leaves them absent.
    if (own.scheduleFrom === 'finish') delete own.mustFinishBy;
    delete own.scheduleFrom;
    delete own.newTaskMode;
  }
  const parts = (Object.keys({ ...own, ...newer }) as (keyof Schedule)[]).filter((part) => !ofFile.has(part));
  const known = answered.map((issue) => asComparedWith(newer, issue, to));
  let entered = newer;
  // What agrees with a state that the file may come from was not changed in P6, and gives way to what was entered here.
  for (const before of known.length > 0 ? known : [{}]) {
    const records = enteredRecords({ older: before, newer: entered, own, to, added });
    const others = parts.filter((part) => !(part in records));
    entered = compact<Schedule>({
      ...entered,
      ...settledFields<Partial<Schedule>, keyof Schedule>(others, before, entered, own),
      ...records,
    } as Schedule);
  }
  const updated = compact<Schedule>({
    ...withoutDeletedRoles(entered, newer),
    ...dictionaries,
    ...(isFromMsProject(imported) && xerSourceOf(imported) && { sourceFormat, p6Source }),
    ...namesAfterUpdate(open, imported),
    ...dataDateOfHere({ lastIssue: older.at(-1), file: imported, own, idNow: to.activities }),
    externalRelationships: updatedLinks(imported, own.externalRelationships),
    baselines: united(imported.baselines, own.baselines, ({ id }) => id),
    notebookTopics: united(imported.notebookTopics, own.notebookTopics, (topic) => topic),
  });
  const atWork = withAddedWorkGoneOn(updated, imported, open, to);
  const joined = withWorkOfHereJoined({ open, file: imported, updated: atWork, to });
  const whole = withAccountNames(withoutUnused(withClosedPeriods(joined, open, to), { open, older, imported, to }));
  const inFile = byId(imported.activities);
  // The file tells the progress by the type that it has for an activity, and what the work has cost.
  const measured = isFromMsProject(imported)
    ? whole
    : withSettledProgress({ ...whole, activities: whole.activities.map((one) => inFile.get(one.id) ?? one) }, whole);
  const withBaselines = withBaselinesKept(
    { ...whole, activities: withIdleUnmarked(measured.activities) },
    open,
    to.activities,
  );
  const schedule = withWorkMarks(own as Schedule, withBaselines);
  const now = byId(schedule.activities);
  const successors = open.activities.flatMap(({ id }) => {
    const activity = now.get(to.activities(id) ?? '');
    return activity ? [[id, activity] as const] : [];
  });
  const wantsRun = joined.relationships.length > atWork.relationships.length;
  return { schedule, successors: new Map(successors), wantsRun };
}

/** Without the expenses of activities that go with an update. */
function withoutExpensesOfGone(open: Schedule, { activities: idNow }: Renames): Schedule {
  const { expenses } = open.registers ?? {};
  const goes = ({ activityId }: RegisterRow) =>
    activityId !== null && idNow(activityId) === undefined && findActivity(open.activities, activityId) !== undefined;
  if (!expenses?.some(goes)) return open;
  return { ...open, registers: { ...open.registers, expenses: expenses.filter((expense) => !goes(expense)) } };
}

/** What the file still has for roles that were deleted here goes by what their deletion does. */
function withoutDeletedRoles(updated: Schedule, { roles = [] }: Schedule): Schedule {
  const left = byId(updated.roles ?? []);
  const deleted = roles.filter(({ id }) => !left.has(id));
  const withAll: Schedule = { ...updated, roles: [...(updated.roles ?? []), ...deleted] };
  // They have gone with what they had recorded, which takes two deletions.
  const ids = deleted.flatMap(({ id }) => [id, id]);
  return ids.length > 0 ? ids.reduce((schedule, id) => mergeRole(schedule, id, null), withAll) : updated;
}

/**
 * The links from other projects as the file has them, like all other links, and those that were made here. The file does not
 * know under which ids these projects are stored.
 */
function updatedLinks(imported: Schedule, own: ExternalRelationship[] = []): ExternalRelationship[] | undefined {
  const { externalRelationships: inFile = [] } = imported;
  const known = sameExternalLinks(inFile, own);
  const madeHere = without(own, known).filter(({ id }) => id === undefined || isFromMsProject(imported));
  return nonEmpty([
    ...inFile.map((link) => compact<ExternalRelationship>({ ...link, predecessor: known.get(link)?.predecessor })),
    ...madeHere.map(({ id: _row, ...link }) => link),
  ]);
}

function withAccountNames(updated: Schedule): Schedule {
  return mapRegister(updated, 'expenses', (expense) =>
    expense.costAccountId ? bookedTo(updated, expense, expense.costAccountId) : expense,
  );
}

/** The records of the file, then those that only the project has. */
function united<Item>(imported: Item[] = [], own: Item[] = [], keyOf: (record: Item) => string): Item[] | undefined {
  const keys = new Set(imported.map(keyOf));
  return nonEmpty([...imported, ...own.filter((record) => !keys.has(keyOf(record)))]);
}
