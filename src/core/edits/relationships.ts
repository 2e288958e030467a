/*
 * Edits the links between activities: it adds them in pairs, replaces or removes them, and bridges
 * the gap when activities are dissolved. A chain is turned into pairs and takes the same path as
 * any other pairs, and both ways of unlinking share one filter. Dissolving works on a temporary
 * web of links, replacing the links through each activity by bridges before the activities
 * themselves are deleted. Where there is nothing to add, unlink or dissolve, the schedule that was
 * passed in comes back itself, so callers can compare by identity.
 */
import { entryOf } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { inPlaceOf } from '../../basics/lists';
import { roundTo, sum } from '../../basics/numbers';
import { withList } from '../../basics/unchanged';
import { lagDayHours } from '../merged-projects/lag-calendar';
import { type Activity, hoursToDo, type Relationship, type RelationshipType } from '../schedule/activity';
import { linksInto } from '../schedule/activity-records';
import { byId, dayHours } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';
import { deleteActivities } from './activity-sets';

/** Links activities one after another; pairs that are linked already stay as they are. */
export function linkChain(
  schedule: Schedule,
  activityIds: readonly string[],
  type: RelationshipType = 'FS',
  lagDays = 0,
): { schedule: Schedule; added: number } {
  // The slice shifts the places by one, so activityIds[place] is the activity before id: of A, B,
  // C, the id B has place 0 and is paired with A. Fewer than two ids give no pairs.
  const pairs = activityIds.slice(1).map((id, place): LinkedPair => [activityIds[place], id]);
  return linkPairs(schedule, pairs, type, lagDays);
}

export type LinkedPair = readonly [predecessorId: string, successorId: string];

/**
 * Links pairs of activities; those that are linked already, in whatever way, stay as they are. An activity may have been
 * deleted in another window since it was chosen.
 */
export function linkPairs(
  schedule: Schedule,
  pairs: readonly LinkedPair[],
  type: RelationshipType,
  lagDays: number,
): { schedule: Schedule; added: number } {
  const activities = byId(schedule.activities);
  // Only predecessors named in the pairs get a set, and the next loop passes over the links of all
  // others. The sets must be filled before any pair is judged.
  const successors = new Map(pairs.map(([predecessorId]) => [predecessorId, new Set<string>()]));
  for (const { predecessorId, successorId } of schedule.relationships) successors.get(predecessorId)?.add(successorId);
  const added: Relationship[] = [];
  for (const [predecessorId, successorId] of pairs) {
    const predecessor = activities.get(predecessorId);
    const successor = activities.get(successorId);
    if (!predecessor || !successor) continue;
    // Never undefined, as the map has been given a key for the predecessor of every pair.
    const linked = successors.get(predecessorId)!;
    if (predecessorId === successorId || linked.has(successorId)) continue;
    // Noting the pair at once keeps a repeat of it later in the list from being linked twice. Only
    // this direction is noted: A to B does not rule out B to A.
    linked.add(successorId);
    // The lag is stored in hours. The empty object stands for a link without elapsed lag, so -1
    // day becomes -8 hours where a day has eight.
    const lagHours = lagDays * lagDayHours(schedule, {}, predecessor, successor);
    added.push({ id: makeId('rel'), predecessorId, successorId, type, lagHours });
  }
  if (added.length === 0) return { schedule, added: 0 };
  return { schedule: { ...schedule, relationships: [...schedule.relationships, ...added] }, added: added.length };
}

/** Makes some links all those into an activity, in their own order. */
export function replaceLinksInto(schedule: Schedule, activityId: string, links: readonly Relationship[]): Schedule {
  const relationships = inPlaceOf(schedule.relationships, linksInto(schedule, activityId), links);
  return withList(schedule, 'relationships', relationships);
}

/**
 * What is left after links were removed. With removed at 0, the schedule is the one passed in.
 */
interface Unlinked {
  schedule: Schedule;
  removed: number;
}

/** Removes the links among activities. */
export function unlinkActivities(schedule: Schedule, activityIds: Iterable<string>): Unlinked {
  // The iterable may be readable only once, while the filter asks for both ends of each link.
  const ids = new Set(activityIds);
  // Both ends must be among the activities; a link that leads out of the selection stays.
  return withoutLinks(schedule, (link) => ids.has(link.predecessorId) && ids.has(link.successorId));
}

/** Removes all links from and to an activity. */
export function unlinkFromAll(schedule: Schedule, activityId: string): Unlinked {
  return withoutLinks(schedule, (link) => link.predecessorId === activityId || link.successorId === activityId);
}

function withoutLinks(schedule: Schedule, isUnwanted: (link: Relationship) => boolean): Unlinked {
  const relationships = schedule.relationships.filter((link) => !isUnwanted(link));
  const removed = schedule.relationships.length - relationships.length;
  // The filter makes a new array even when it drops nothing, so the count decides whether there is
  // a new schedule.
  return { schedule: removed === 0 ? schedule : { ...schedule, relationships }, removed };
}

/** Removes activities and links what came before each straight to what came after it. */
export function dissolveActivities(
  schedule: Schedule,
  activityIds: Iterable<string>,
): { schedule: Schedule; added: number } {
  const activities = byId(schedule.activities);
  // Unknown ids are dropped here, which the lookup in the loop relies on, and repeated ones
  // collapse into one.
  const dissolved = new Set([...activityIds].filter((id) => activities.has(id)));
  if (dissolved.size === 0) return { schedule, added: 0 };
  const web = new LinkWeb(schedule.relationships);
  const bridges = new Set<Relationship>();
  for (const id of dissolved) {
    const activity = activities.get(id)!;
    // The links leave the web before the bridges enter it, so an activity dissolved later finds
    // the bridges and not the links they replace.
    const { incoming, outgoing } = web.takeOut(id);
    for (const before of incoming) {
      for (const after of outgoing) {
        const { predecessorId } = before;
        const { successorId } = after;
        // No bridge may lead from an activity to itself, which would happen if one came both
        // before and after. A link that exists, or an earlier bridge, wins over a new one of
        // whatever type or lag.
        if (predecessorId === successorId || web.isLinked(predecessorId, successorId)) continue;
        // The schedule still holds all activities, so a bridge can end at one that is dissolved in
        // a later round.
        const bridge = bridgeBetween(schedule, before, after, activity);
        web.add(bridge);
        bridges.add(bridge);
      }
    }
  }
  // A set keeps the order of insertion: surviving links come first in their old order, then the
  // bridges.
  const relationships = [...web.links];
  // A bridge to an activity that was dissolved after it has been bridged itself.
  const added = relationships.filter((link) => bridges.has(link)).length;
  return { schedule: deleteActivities({ ...schedule, relationships }, dissolved), added };
}

/** The link that says what two links through an activity said. */
function bridgeBetween(
  schedule: Schedule,
  before: Relationship,
  after: Relationship,
  activity: Activity,
): Relationship {
  // A type is two letters, the end at the predecessor and the end at the successor, so 'FS' splits
  // into F and S.
  const [fromEnd, intoEnd] = before.type;
  const [outOfEnd, toEnd] = after.type;
  // The work of the activity lies on the path only from its start to its finish. Entering at the
  // finish and leaving at the start takes nothing off either.
  const passesThrough = intoEnd === 'S' && outOfEnd === 'F';
  const activities = byId(schedule.activities);
  // If an end is not found, the dissolved activity takes its place, so that there is one to ask
  // for the hours of a day.
  const predecessor = activities.get(before.predecessorId) ?? activity;
  const successor = activities.get(after.successorId) ?? activity;
  // The path has three stretches: the lag before, the activity's own hours and the lag after.
  // Those of zero hours are filtered out, or a milestone on working time would keep the bridge
  // from being elapsed.
  const lags = [
    { ...before, dayHours: lagDayHours(schedule, before, predecessor, activity) },
    {
      lagHours: passesThrough ? hoursToDo(activity) : 0,
      elapsedLag: activity.elapsed,
      dayHours: dayHours(schedule, activity),
    },
    { ...after, dayHours: lagDayHours(schedule, after, activity, successor) },
  ].filter(({ lagHours }) => lagHours !== 0);
  // They may run on different calendars: what they have in common is the day.
  const days = sum(lags.map((lag) => lag.lagHours / lag.dayHours));
  // Elapsed only if every stretch is. Lags that cancel out, as +48e and -48e, give a plain link,
  // and so does an empty list, for which every() would be true.
  const kind = days !== 0 && lags.every(({ elapsedLag }) => elapsedLag) ? { elapsedLag: true } : {};
  // No run has been through it yet.
  const { elapsedLag: _lag, driving: _mark, freeFloatHours: _float, ...said } = { ...before, ...after };
  // Fields of the later link win where both have one, and its successor comes along that way. The
  // predecessor has to be set again for the same reason.
  return {
    ...said,
    ...kind,
    id: makeId('rel'),
    predecessorId: before.predecessorId,
    type: (fromEnd + toEnd) as RelationshipType,
    lagHours: roundTo(days * lagDayHours(schedule, kind, predecessor, successor), 6),
  };
}

/** The links of a project while activities are taken out from among them. */
class LinkWeb {
  /**
   * The links as they stand now, in order of insertion; the result is read from here.
   */
  readonly links = new Set<Relationship>();
  /**
   * Links by successor here and by predecessor below, so taking an activity out needs no search
   * through all links.
   */
  private readonly into = new Map<string, Set<Relationship>>();
  private readonly outOf = new Map<string, Set<Relationship>>();
  /**
   * Entries stay when an activity is taken out. That does no harm, as no bridge is made to or from
   * it afterwards.
   */
  private readonly successors = new Map<string, Set<string>>();

  constructor(links: readonly Relationship[]) {
    // Goes through add, so that links and bridges are indexed alike.
    for (const link of links) this.add(link);
  }

  isLinked(predecessorId: string, successorId: string): boolean {
    return this.successors.get(predecessorId)?.has(successorId) ?? false;
  }

  add(link: Relationship): void {
    this.links.add(link);
    entryOf(this.into, link.successorId, () => new Set()).add(link);
    entryOf(this.outOf, link.predecessorId, () => new Set()).add(link);
    entryOf(this.successors, link.predecessorId, () => new Set()).add(link.successorId);
  }

  takeOut(activityId: string): { incoming: Relationship[]; outgoing: Relationship[] } {
    // Copies, because the loop below empties the very sets they are read from.
    const incoming = [...(this.into.get(activityId) ?? [])];
    const outgoing = [...(this.outOf.get(activityId) ?? [])];
    for (const link of [...incoming, ...outgoing]) {
      this.links.delete(link);
      // The link must also vanish from the index at its other end, or a neighbour dissolved later
      // would bridge it again. Deleting one twice, as for a link from an activity to itself, does
      // nothing.
      this.into.get(link.successorId)?.delete(link);
      this.outOf.get(link.predecessorId)?.delete(link);
    }
    return { incoming, outgoing };
  }
}
