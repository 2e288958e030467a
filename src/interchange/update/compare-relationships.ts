import { entryOf } from '../../basics/grouping';
import { eachInSteps, type Steps, stages } from '../../basics/steps';
import { lagDayHours } from '../../core/merged-projects/lag-calendar';
import {
  type Activity,
  type Relationship,
  type RelationshipType,
  relationshipTypes,
} from '../../core/schedule/activity';
import type { Counterparts } from '../../core/schedule/counterparts';
import { byId, hoursAsDays } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';

export interface RelationshipChange {
  /** The Activity IDs of its ends. */
  pred: string;
  succ: string;
  kind: 'added' | 'deleted' | 'changed';
  /** Texts such as "SS +2d"; empty on the side that lacks it. */
  before: string;
  after: string;
}

/** All that links one activity to another in two issues of a schedule, as texts by their type. */
interface LinkedPair {
  predecessor: Activity;
  successor: Activity;
  before: Map<RelationshipType, string>;
  after: Map<RelationshipType, string>;
}

interface Pairing {
  /** For the activities of the current issue those of the base, and the other way round. */
  earlier: Counterparts;
  later: Counterparts;
}

/** What sets the relationships of two issues apart: what came or changed in the order of the current one, then what went. */
export function* compareRelationshipsInSteps(
  base: Schedule,
  current: Schedule,
  { earlier, later }: Pairing,
): Steps<RelationshipChange[]> {
  const pairs: LinkedPair[] = [];
  const bySuccessor = new Map<Activity, Map<Activity, LinkedPair>>();
  const pairOf = (predecessor: Activity, successor: Activity) =>
    entryOf(
      entryOf(bySuccessor, successor, () => new Map<Activity, LinkedPair>()),
      predecessor,
      () => {
        const pair: LinkedPair = { predecessor, successor, before: new Map(), after: new Map() };
        pairs.push(pair);
        return pair;
      },
    );
  // Both issues go by the activities of the current one; of those that share an Activity ID, by the last.
  const fromBase = (activity: Activity) => later.get(activity.id) ?? activity;
  const fromCurrent = (activity: Activity) => later.get(earlier.get(activity.id)?.id ?? '') ?? activity;

  const [newer, older] = stages([1, 1]);
  yield* newer(
    eachLinkInSteps(current, (predecessor, successor, { type }, text) => {
      pairOf(fromCurrent(predecessor), fromCurrent(successor)).after.set(type, text);
    }),
  );
  yield* older(
    eachLinkInSteps(base, (predecessor, successor, { type }, text) => {
      pairOf(fromBase(predecessor), fromBase(successor)).before.set(type, text);
    }),
  );
  const changes = pairs.flatMap(changesOf);
  const isDeleted = ({ kind }: RelationshipChange) => kind === 'deleted';
  return [...changes.filter((change) => !isDeleted(change)), ...changes.filter(isDeleted)];
}

function eachLinkInSteps(
  schedule: Schedule,
  visit: (predecessor: Activity, successor: Activity, link: Relationship, text: string) => void,
): Steps {
  const activities = byId(schedule.activities);
  return eachInSteps(schedule.relationships, (link) => {
    const predecessor = activities.get(link.predecessorId);
    const successor = activities.get(link.successorId);
    if (!predecessor || !successor) return;
    visit(predecessor, successor, link, linkText(schedule, link, predecessor, successor));
  });
}

function linkText(schedule: Schedule, link: Relationship, predecessor: Activity, successor: Activity): string {
  const { type, lagHours } = link;
  if (lagHours === 0) return type;
  const days = hoursAsDays(lagHours, lagDayHours(schedule, link, predecessor, successor), 1);
  return `${type} ${lagHours > 0 ? '+' : ''}${days}d`;
}

function changesOf({ predecessor, successor, before, after }: LinkedPair): RelationshipChange[] {
  // A single link may change its type. Several, such as SS with FF, are told apart by it.
  const isSingle = before.size <= 1 && after.size <= 1;
  const [only = ''] = before.values();
  const [onlyNow = ''] = after.values();
  const sides = isSingle
    ? [[only, onlyNow]]
    : relationshipTypes.map((type) => [before.get(type) ?? '', after.get(type) ?? '']);
  return sides
    .filter(([before, after]) => before !== after)
    .map(([before, after]) => ({
      pred: predecessor.code,
      succ: successor.code,
      kind: before === '' ? 'added' : after === '' ? 'deleted' : 'changed',
      before,
      after,
    }));
}
