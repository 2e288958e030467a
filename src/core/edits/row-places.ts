import { entryOf } from '../../basics/grouping';
import { withList } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { idsOnArrival } from '../schedule/activity-ids';
import { byId, findActivity } from '../schedule/lookups';
import { type OutlineRow, rowsUnder } from '../schedule/outline';
import { activityMember, type ChosenProjects, membersOf, wbsMember } from '../schedule/own-project';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { mapActivities, withPatch } from './change-activities';
import { checkNewParent, withOwnCodes } from './wbs';

/** A row of the outline by its record. Files give tasks and summary tasks their ids apart, so two may share one. */
export interface RowRef {
  kind: OutlineRow['kind'];
  id: string;
}

/** Rows that come side by side under a WBS node, or with null to the top: before or behind one that is there, or last. */
interface RowMove {
  rows: readonly RowRef[];
  parentId: string | null;
  before?: RowRef | undefined;
  behind?: RowRef | undefined;
}

/**
 * The project with some rows in other places. Fails when several projects are open and one would lose what is its own.
 */
export function withMovedRows(unplaced: Schedule, moves: readonly RowMove[]): Schedule {
  const concerned = projectsOfRows(
    unplaced,
    moves.flatMap(({ rows }) => rows),
    moves.map(({ parentId }) => parentId),
  );
  const schedule = withRowPlaces(unplaced, concerned);
  const moved = { activity: new Set<string>(), wbs: new Set<string>() };
  for (const { rows } of moves) for (const { kind, id } of rows) moved[kind].add(id);
  const lists = new Map<string | null, Place[]>();
  for (const { rows, parentId, before, behind } of moves) {
    for (const { id } of rows) checkNewParent(schedule, id, parentId);
    const siblings = entryOf(lists, parentId, () =>
      rowsUnder(schedule, parentId).map((row) => {
        const kind = 'wbsId' in row ? 'activity' : 'wbs';
        return { kind, id: row.id, seq: row.seq, isLeft: moved[kind].has(row.id) };
      }),
    );
    const beside = before ?? behind;
    const found = beside ? siblings.findIndex(({ kind, id }) => id === beside.id && kind === beside.kind) : -1;
    const place = found < 0 ? siblings.length : before ? found : found + 1;
    lists.set(parentId, siblings.toSpliced(place, 0, ...rows.map(({ kind, id }) => ({ kind, id }))));
  }

  const places = { activity: new Map<string, NewPlace>(), wbs: new Map<string, NewPlace>() };
  for (const [parentId, all] of lists) {
    const siblings = all.filter(({ isLeft }) => !isLeft);
    const rising = risingPlaces(siblings.map(({ seq }) => seq));
    siblings.forEach(({ kind, id, seq }, place) => {
      if (seq !== rising[place]) places[kind].set(id, { parentId, seq: rising[place] });
    });
  }
  const placed = mapActivities(schedule, (activity) => {
    const place = places.activity.get(activity.id);
    return place ? { ...activity, wbsId: place.parentId, seq: place.seq } : activity;
  });
  const wbs = placed.wbs.map((node) => {
    const place = places.wbs.get(node.id);
    return place ? { ...node, ...place } : node;
  });
  const edited = withList(placed, 'wbs', withOwnCodes(placed.wbs, wbs));
  if (!schedule.projects?.length) return edited;
  const members = new Map(schedule.activities.map((activity) => [activity.id, activityMember(schedule, activity)]));
  return withOwnIds(edited, (activity) => activityMember(edited, activity) !== members.get(activity.id));
}

/** The project with Activity IDs of their own for activities that have come into it, or into one of several that are open. */
export function withOwnIds(schedule: Schedule, hasCome: (activity: Activity) => boolean): Schedule {
  const codes = idsOnArrival(schedule, hasCome);
  if (codes.size === 0) return schedule;
  return mapActivities(schedule, (activity) => withPatch(activity, { code: codes.get(activity.id) ?? activity.code }));
}

type NewPlace = { parentId: string | null; seq: number };

/** A row among those beside it. */
interface Place extends RowRef {
  /** None while it is new there. */
  seq?: number | undefined;
  /** The row moves, here or elsewhere: what comes beside it still finds it. */
  isLeft?: boolean;
}

/** The open projects in which rows stand, or come under some WBS nodes. */
export function projectsOfRows(
  schedule: Schedule,
  rows: readonly RowRef[],
  parentIds: readonly (string | null)[] = [],
): ChosenProjects {
  if (!schedule.projects?.length) return null;
  const idsOf = (wanted: RowRef['kind']) => rows.flatMap(({ kind, id }) => (kind === wanted ? id : []));
  const ofNodes = [...idsOf('wbs'), ...parentIds].map((id) => wbsMember(schedule, id));
  return new Set([...membersOf(schedule, idsOf('activity')), ...ofNodes]);
}

/**
 * The project with a place for every activity, of several that are open as one for those of the chosen. Those that had none
 * stay where they stand now, whatever their dates become.
 */
export function withRowPlaces(schedule: Schedule, chosen: ChosenProjects): Schedule {
  const unplaced = schedule.activities.filter(lacksPlace(schedule, chosen));
  if (unplaced.length === 0) return schedule;
  const places = new Map<Activity | WbsNode, number>();
  for (const parentId of new Set(unplaced.map(({ wbsId }) => wbsId))) {
    const rows = rowsUnder(schedule, parentId);
    const rising = risingPlaces(rows.map(({ seq }) => seq));
    for (const [place, row] of rows.entries()) places.set(row, rising[place]);
  }
  return mapActivities(schedule, (activity) => {
    const seq = activity.seq === undefined ? places.get(activity) : undefined;
    return seq === undefined ? activity : { ...activity, seq };
  });
}

function lacksPlace(schedule: Schedule, chosen: ChosenProjects): (activity: Activity) => boolean {
  return (activity) => activity.seq === undefined && (!chosen || chosen.has(activityMember(schedule, activity)));
}

/**
 * An edited project whose rows stand where they stood, though their dates may be others. What is new under a node without a
 * place comes last there.
 */
export function withKeptRows(before: Schedule, after: Schedule): Schedule {
  // Projects that are open with the edited one keep their rows as they are stored.
  const edited = after.projects?.length ? editedProjects(before, after) : null;
  if (!after.activities.some(lacksPlace(after, edited))) return after;
  const placed = byId(withRowPlaces(before, edited).activities);
  return withRowPlaces(
    mapActivities(after, (activity) => {
      const { seq, wbsId } = placed.get(activity.id) ?? {};
      const isKept = activity.seq === undefined && seq !== undefined && wbsId === activity.wbsId;
      return isKept ? { ...activity, seq } : activity;
    }),
    edited,
  );
}

function editedProjects(before: Schedule, after: Schedule): ChosenProjects {
  const wasSo = (activity: Activity, place: number) =>
    before.activities[place] === activity || findActivity(before.activities, activity.id) === activity;
  const edited = after.activities.filter((activity, place) => !wasSo(activity, place));
  return new Set(edited.map((activity) => activityMember(after, activity)));
}

/** Below this, numbers between two places soon could not be told apart. */
const leastStep = 1e-6;

/** Places with those that are missing between their neighbours; where there is no room for them, all are counted anew. */
function risingPlaces(places: readonly (number | undefined)[]): number[] {
  const rising: number[] = [];
  for (let from = 0; from < places.length; from = rising.length) {
    const own = places[from];
    if (own !== undefined) {
      rising.push(own);
      continue;
    }
    let end = from;
    while (end < places.length && places[end] === undefined) end++;
    const count = end - from;
    const next = places[end] ?? (rising.at(-1) ?? 0) + count + 1;
    const last = rising.at(-1) ?? next - count - 1;
    const step = (next - last) / (count + 1);
    if (step < leastStep) return places.map((_, place) => place + 1);
    for (let place = 1; place <= count; place++) rising.push(last + place * step);
  }
  return rising;
}
