import { sum } from '../../basics/numbers';
import { paired } from '../../basics/pairs';
import { fieldsWith } from '../../basics/traits';
import { withSettings } from '../../basics/unchanged';
import { type Renames, repointed } from '../../core/merged-projects/repointed';
import { activityFields } from '../../core/schedule/activity-fields';
import type { Rename } from '../../core/schedule/counterparts';
import { byId } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { contentOf, nameOf } from './settle';

/**
 * Of the states in which P6 can know a project, those that a file may come from: the one from which it differs least, and
 * what is hardly further away. Prices and costs tell first, as a contractor may well type the same names and durations himself.
 * None is left out with `all`, where the file may answer an export that is no longer kept.
 */
export function answeredIssues(issues: readonly Schedule[], file: Schedule, to: Renames, all = false): Schedule[] {
  if (issues.length < 2) return [...issues];
  const money = moneyOf(file, asItIs);
  const ranked = issues
    .map((issue) => {
      const before = asComparedWith(file, issue, to);
      const inMoney = differingKeys(moneyOf(before, to), money);
      return { issue, inMoney, inOthers: inActivities(before, file, to) + inLists(before, file) };
    })
    .sort((a, b) => a.inMoney - b.inMoney || a.inOthers - b.inOthers);
  const [nearest] = ranked;
  const isAsNear = (one: typeof nearest) => one.inMoney === nearest.inMoney && one.inOthers < nearest.inOthers + 0.5;
  return ranked.filter((one) => all || one === nearest || isAsNear(one)).map(({ issue }) => issue);
}

type Texts = ReadonlyMap<string, string>;

function differingKeys(some: Texts, others: Texts): number {
  let count = 0;
  for (const [key, text] of some) if (others.get(key) !== text) count++;
  for (const key of others.keys()) if (!some.has(key)) count++;
  return count;
}

/** How much two values differ: a record that only one list has counts 1, and one of both the share of its fields that differ. */
function difference(one: unknown, other: unknown): number {
  if ((one ?? null) === (other ?? null)) return 0;
  if (Array.isArray(one ?? other)) {
    const [some, others] = [one, other].map((list) => (list ?? []) as unknown[]);
    const pairs = paired(some, others, [contentOf, nameOf, codeOf]);
    const alone = some.length + others.length - 2 * pairs.size;
    return alone + sum([...pairs].map(([before, after]) => difference(before, after)));
  }
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return 1;
  const fields = Object.keys({ ...one, ...other }).filter((name) => name !== 'id' && name !== 'parentId') as never[];
  return fields.filter((name) => difference(one[name], other[name]) > 0).length / (fields.length + 1);
}

const codeOf = (record: unknown) => (record as { code?: string } | null)?.code;

const comparedFields = [...fieldsWith(activityFields, 'kept'), 'name', 'code', 'originalDurationHours'] as const;

/** In the activities of both. A contractor may also type work that was added here. */
function inActivities({ activities = [] }: Partial<Schedule>, file: Schedule, to: SameRecords): number {
  const inFile = byId(file.activities);
  let count = 0;
  for (const activity of activities) {
    const now = inFile.get(to.activities(activity.id) ?? '');
    if (now) for (const field of comparedFields) count += difference(activity[field], now[field]);
  }
  return count;
}

/** In all lists of other records, and in settings. */
function inLists(issue: Partial<Schedule>, file: Schedule): number {
  const listsOf = ({ registers, ...schedule }: Partial<Schedule>) => ({ ...schedule, ...registers });
  const [before, after]: Record<string, unknown>[] = [listsOf(issue), listsOf(file)];
  const parts = Object.keys({ ...before, ...after }).filter((part) => !comparedElsewhere.has(part));
  return sum(parts.map((part) => difference(before[part], after[part])));
}

const comparedElsewhere = new Set(['activities', 'assignments', 'relationships', 'sourceXer']);

type SameRecords = Pick<Renames, 'activities' | 'resources'>;

const same: Rename = (id) => id ?? undefined;
const asItIs: SameRecords = { activities: same, resources: same };

/** What resources cost, and their work, by what a file calls them; nothing of what has no price. */
function moneyOf({ resources = [], assignments = [] }: Partial<Schedule>, to: SameRecords): Texts {
  const sums = new Map<string, string>();
  for (const { id, pricePerUnit } of resources) if (pricePerUnit) sums.set(`${to.resources(id)}`, `${pricePerUnit}`);
  for (const { activityId, resourceId, budgetCost } of assignments)
    if (budgetCost) sums.set(`${to.activities(activityId)} ${to.resources(resourceId)}`, budgetCost.toFixed(2));
  return sums;
}

/** An older issue as it is compared with a file: by its ids, and without money where the file has no price at all. */
export function asComparedWith(file: Schedule, issue: Partial<Schedule>, to: Renames): Partial<Schedule> {
  const renamed = repointed(issue, to);
  if (moneyOf(file, asItIs).size > 0) return renamed;
  const noCosts = { budgetCost: 0, actualCost: 0, remainingCost: 0 };
  return withSettings(renamed, {
    resources: renamed.resources?.map((one) =>
      withSettings(one, { pricePerUnit: 0, prices: undefined, rates: undefined }),
    ),
    assignments: renamed.assignments?.map((one) => ({ ...one, ...noCosts })),
  });
}
