import { withSettings } from '../../basics/unchanged';
import type { Renames } from '../../core/merged-projects/repointed';
import type { Rename } from '../../core/schedule/counterparts';
import type { Schedule } from '../../core/schedule/schedule';
import type { KnownInP6 } from './known-in-p6';

/**
 * Whether a file comes from where the last export was taken in: then it says what has become of all that this had. Prices and
 * costs tell first, as a contractor may well type the same names and durations himself.
 */
export function hasTakenExport({ sent, came }: KnownInP6, file: Schedule, to: Renames): boolean {
  if (!sent || !came) return false;
  for (const figuresOf of [moneyOf, plansOf]) {
    const [before, after, now] = [figuresOf(came, to), figuresOf(sent, to), figuresOf(file)];
    // He may also type work that was added here, but not what it costs here.
    const isKnown = (key: string) => figuresOf === moneyOf || before.has(key);
    const changed = [...after].filter(([key, figure]) => isKnown(key) && before.get(key) !== figure);
    const taken = changed.filter(([key, figure]) => now.get(key) === figure).length;
    const left = changed.filter(([key]) => now.get(key) === before.get(key)).length;
    if (taken !== left) return taken > left;
  }
  return false;
}

type Figures = ReadonlyMap<string, string>;
type SameRecords = Pick<Renames, 'activities' | 'resources'>;

const same: Rename = (id) => id ?? undefined;
const itself: SameRecords = { activities: same, resources: same };

/** What resources cost, and their work, by what a file calls them; nothing of what has no price. */
function moneyOf({ resources, assignments }: Schedule, to = itself): Figures {
  const figures = [
    ...resources.map(({ id, pricePerUnit }): [string, string] => [`${to.resources(id)}`, `${pricePerUnit}`]),
    ...assignments.map((one): [string, string] => [
      `${to.activities(one.activityId)} ${to.resources(one.resourceId)}`,
      `${Number(one.budgetCost.toFixed(2))}`,
    ]),
  ];
  return new Map(figures.filter(([, figure]) => figure !== '0'));
}

/** An older issue as it is compared with a file: one that has no price at all says nothing of money, and deletes none. */
export function withMoneyAsIn<Issue extends Partial<Schedule>>(issue: Issue, file: Schedule): Issue {
  if (moneyOf(file).size > 0) return issue;
  const noCosts = { budgetCost: 0, actualCost: 0, remainingCost: 0 };
  return withSettings<Partial<Schedule>>(issue, {
    resources: issue.resources?.map((one) =>
      withSettings(one, { pricePerUnit: 0, prices: undefined, rates: undefined }),
    ),
    assignments: issue.assignments?.map((one) => ({ ...one, ...noCosts })),
  }) as Issue;
}

function plansOf({ activities }: Schedule, to = itself): Figures {
  return new Map(
    activities.map(({ id, name, code, originalDurationHours }) => [
      `${to.activities(id)}`,
      JSON.stringify([name, code, originalDurationHours]),
    ]),
  );
}
