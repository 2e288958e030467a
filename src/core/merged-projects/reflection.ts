import { countedBy } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { eachInSteps, type Steps, stages } from '../../basics/steps';
import { fieldsWith } from '../../basics/traits';
import { sameJson } from '../../basics/unchanged';
import { type Activity, isScheduledByHand, type Relationship } from '../schedule/activity';
import { activityFields } from '../schedule/activity-fields';
import { ActivityIds, isRowNumber } from '../schedule/activity-ids';
import type { Counterparts } from '../schedule/counterparts';
import { calledAsToday } from '../schedule/field-names';
import { byId } from '../schedule/lookups';
import { nameOfCopy, namesByFiles } from '../schedule/names-in-files';
import type { Schedule } from '../schedule/schedule';
import { codeInSource, fileTablesOf, withoutFileTables } from '../schedule/xer-source';
import { ChangesOfBoth, countChanges, sharingInSteps } from './changes-of-both';
import { withRecordsInUse } from './records-in-use';
import { withSharedIdsInSteps } from './shared-ids';

/*
 * A reflection is a working copy of a stored project; what is changed in it can be merged back.
 */

/** What a reflection keeps of its source as it was copied. */
export function keptSource(schedule: Schedule): Schedule {
  const { reflectionOf: _own, ...source } = withoutFileTables(schedule);
  return source;
}

/** A copy of a stored project, whose Project ID none of the others has had. */
export function makeReflection(
  schedule: Schedule,
  { dbId, asCopied }: Pick<NonNullable<Schedule['reflectionOf']>, 'dbId' | 'asCopied'>,
  otherCodes: readonly string[] = [],
  now = new Date(),
): Schedule {
  const { projectCode: code, projectName, reflectionOf: earlier } = schedule;
  const earlierIds = earlier && [earlier.dbId, ...(earlier.earlierIds ?? [])];
  const source = { dbId, code, createdAt: now.toISOString() };
  return {
    ...schedule,
    projectCode: nextCode(`${code}-R`, otherCodes),
    projectName: nameOfCopy(projectName),
    reflectionOf: { ...source, ...(asCopied !== undefined && { asCopied }), ...(earlierIds && { earlierIds }) },
  };
}

/** The code itself, then numbered from 2 on. Numbers go on from the highest, as an earlier copy may be gone. */
function nextCode(first: string, codes: readonly string[]): string {
  const endings = codes.filter((code) => code.startsWith(first)).map((code) => code.slice(first.length));
  const numbers = endings.filter((ending) => /^\d{0,9}$/.test(ending)).map((ending) => Number(ending || 1));
  return numbers.length === 0 ? first : `${first}${numbers.reduce((most, number) => Math.max(most, number), 1) + 1}`;
}

/** What a merge changes in the source. */
export interface ReflectionDiff {
  /** Activity IDs that the source gets, and that it loses. */
  added: string[];
  deleted: string[];
  changed: { code: string; fields: string[] }[];
  /** Those of which only the dates have changed that scheduling runs give them. */
  moved: string[];
  relationshipsAdded: number;
  relationshipsDeleted: number;
  relationshipsChanged: number;
  assignmentsChanged: number;
  wbsChanged: number;
  /** Records of all other lists, and settings. */
  othersChanged: number;
}

export interface MergedReflection {
  schedule: Schedule;
  report: ReflectionDiff;
  /** How many fields both sides have changed; null if nobody knows any more what the reflection was copied from. */
  conflicts: number | null;
  /** The states whose dates the schedule may have. They share with it what is the same. */
  sides: readonly Schedule[];
  /** The activities of the source in the schedule. */
  successors: Counterparts;
}

/**
 * The source of today with what has been changed in the reflection since that was copied, in short steps. Who the source is
 * and where it is filed stays its own.
 */
export function* mergeReflectionInSteps(
  source: Schedule,
  reflection: Schedule,
  copied: Schedule | null,
): Steps<MergedReflection> {
  const [naming, sharing, sharingCopy, joining, telling] = stages([3, 2, 2, 2, 1]);
  // Each of the steps between these takes a moment, and none can tell how far it is.
  const joinedShare = 9 / 10;
  // What one side has renamed is the same to the other.
  const called = (state: Schedule) => calledAsToday(reflection, calledAsToday(source, state));
  const states = yield* naming(withSharedIdsInSteps({ source, copy: reflection, copied: copied ?? source }));
  const filed = (state: Schedule) => called(filedAs(source, states.updated, state));
  const before = filed(states.copied);
  const now = yield* sharing(sharingInSteps(before, filed(states.source)));
  const copy = yield* sharingCopy(sharingInSteps(before, filed(states.copy)));
  const changes = new ChangesOfBoth();
  const joined = copied ? yield* joining(changes.joinedInSteps(before, now, copy)) : withToldParts(now, copy);
  yield joinedShare;
  const whole = withRecordsInUse(joined, [copy, now]);
  yield joinedShare;
  const schedule = copied ? withOwnIds(withLinksOnce(whole, now, copy), now) : whole;
  yield joinedShare;
  const report = yield* telling(diffInSteps(now, schedule));
  const merged = byId(schedule.activities);
  const successors = new Map(
    source.activities.flatMap(({ id }, place) => {
      const activity = merged.get(now.activities[place].id);
      return activity ? [[id, activity]] : [];
    }),
  );
  return copied
    ? { schedule, report, conflicts: changes.conflicts, sides: [now, copy], successors }
    : { schedule, report, conflicts: null, sides: [copy], successors };
}

/**
 * A state under the name of the source and in its place among other projects, with the file of the side whose ids it has: the
 * next update tells by that what was entered here.
 */
function filedAs(source: Schedule, updated: Schedule, state: Schedule): Schedule {
  const { projectCode, projectName, eps, strategicPriority, reflectionOf } = source;
  const { projectId, sourceFormat, p6Source, updatedAt, calledInFile, keptDataDate } = updated;
  return {
    ...withoutFileTables(state),
    ...{ projectCode, projectName, namedByFiles: namesByFiles(source) },
    ...{ eps, strategicPriority, reflectionOf },
    ...{ projectId, sourceFormat, p6Source, updatedAt, calledInFile, keptDataDate },
    ...fileTablesOf(updated),
  } as Schedule;
}

/**
 * Earlier builds did not keep what they had copied. Then the source gets what they have always told of, whatever has been
 * done to that since.
 */
function withToldParts(source: Schedule, copy: Schedule): Schedule {
  const { activities, relationships, wbs, resources, assignments, calendars, defaultCalendarId } = copy;
  return { ...source, activities, relationships, wbs, resources, assignments, calendars, defaultCalendarId };
}

/** Where both sides have linked the same activities alike, the copy's link stays. */
function withLinksOnce(schedule: Schedule, source: Schedule, copy: Schedule): Schedule {
  const [ofSource, ofCopy] = [source, copy].map(({ relationships }) => byId(relationships));
  const keyOf = ({ predecessorId, successorId, type }: Relationship) => `${predecessorId}>${successorId} ${type}`;
  const added = new Set(schedule.relationships.filter(({ id }) => !ofSource.has(id)).map(keyOf));
  const isTwin = (link: Relationship) => !ofCopy.has(link.id) && added.has(keyOf(link));
  if (added.size === 0 || !schedule.relationships.some(isTwin)) return schedule;
  return { ...schedule, relationships: schedule.relationships.filter((link) => !isTwin(link)) };
}

/**
 * Both sides may have given one Activity ID to different activities. The one that the last issue has under it keeps it, as P6
 * goes by that; else the source's.
 */
function withOwnIds(schedule: Schedule, source: Schedule): Schedule {
  const holders = countedBy(schedule.activities, ({ code }) => code);
  const before = byId(source.activities);
  const isOfFile = ({ id, code }: Activity) => codeInSource(schedule, id) === code;
  const twins = schedule.activities.filter(({ code }) => holders.get(code)! > 1);
  const inFile = new Set(twins.filter(isOfFile).map(({ code }) => code));
  const losesId = (twin: Activity) =>
    inFile.has(twin.code) ? !isOfFile(twin) : before.get(twin.id)?.code !== twin.code;
  const losing = new Set(twins.filter(losesId));
  if (losing.size === 0) return schedule;
  const free = new ActivityIds(schedule.activities);
  const withOwnId = (one: Activity) => (losing.has(one) ? { ...one, code: free.next(one.code) } : one);
  return { ...schedule, activities: schedule.activities.map(withOwnId) };
}

const toldFields = fieldsWith(activityFields, 'told');

function* diffInSteps(before: Schedule, after: Schedule): Steps<ReflectionDiff> {
  const old = byId(before.activities);
  const kept = byId(after.activities);
  const changed: ReflectionDiff['changed'] = [];
  const moved: string[] = [];
  yield* eachInSteps(after.activities, (activity) => {
    const was = old.get(activity.id);
    if (!was || was === activity) return;
    const isOfRow = isRowNumber(was.code) && isRowNumber(activity.code);
    const fields = toldFields.filter(
      (field) => !(field === 'code' && isOfRow) && !sameJson(was[field], activity[field]),
    );
    if (fields.length === 0) return;
    const isMoved = !isScheduledByHand(activity) && fields.every((field) => field === 'start' || field === 'finish');
    if (isMoved) moved.push(activity.code);
    else changed.push({ code: activity.code, fields });
  });
  const oldLinks = linksBeside(before, after);
  const newLinks = linksBeside(after, before);
  const keptLinks = [...newLinks].filter(([key]) => oldLinks.has(key));
  yield 1;
  const changes = new Map<string, number>();
  for (const field of Object.keys({ ...before, ...after }) as (keyof Schedule)[]) {
    if (field !== 'activities' && field !== 'relationships') {
      changes.set(field, countChanges(field, before[field], after[field]));
      yield 1;
    }
  }
  // The plan before the data date moved on comes and goes with that, and with scheduling runs.
  const { assignments = 0, wbs = 0, earlierPlan: _plan, ...others } = Object.fromEntries(changes);
  return {
    added: after.activities.filter(({ id }) => !old.has(id)).map(({ code }) => code),
    deleted: before.activities.filter(({ id }) => !kept.has(id)).map(({ code }) => code),
    changed,
    moved,
    relationshipsAdded: newLinks.size - keptLinks.length,
    relationshipsDeleted: oldLinks.size - keptLinks.length,
    relationshipsChanged: keptLinks.filter(([key, { type, lagHours, elapsedLag }]) => {
      const was = oldLinks.get(key)!;
      return was.type !== type || was.lagHours !== lagHours || !was.elapsedLag !== !elapsedLag;
    }).length,
    assignmentsChanged: assignments,
    wbsChanged: wbs,
    othersChanged: sum(Object.values(others)),
  };
}

/** The links that another state does not have as they are, by what they join. */
function linksBeside({ relationships }: Schedule, other: Schedule): Map<string, Relationship> {
  const same = new Set(other.relationships);
  const own = relationships.filter((link) => !same.has(link));
  return new Map(own.map((link) => [`${link.predecessorId}>${link.successorId}`, link]));
}
