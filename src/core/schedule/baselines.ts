import type { Time } from '../../basics/time';
import type { Activity, AgreedBudget } from './activity';
import { byId } from './lookups';
import type { Agreement } from './schedule';

/** What a baseline says of an activity. */
export interface Agreed {
  start: Time | null;
  finish: Time | null;
  budget?: AgreedBudget | undefined;
}

/** The same with the Activity ID of then, and the id of the activity; null when nobody knows which one it was. */
export interface AgreedActivity extends Agreed {
  id: string | null;
  code: string;
}

/** What was agreed on an activity; null when the baseline has nothing of it, as with one that was added since. */
export function agreedOn(baseline: Agreement | undefined, { id }: Pick<Activity, 'id'>): Agreed | null {
  return baseline && Object.hasOwn(baseline.ids, id) ? agreedUnder(baseline, baseline.ids[id]) : null;
}

function agreedUnder({ dates, budgets }: Agreement, code: string): Agreed | null {
  if (!Object.hasOwn(dates, code)) return null;
  const [start = null, finish = null] = dates[code] ?? [];
  return { start, finish, budget: budgets && Object.hasOwn(budgets, code) ? budgets[code] : undefined };
}

/** What the baseline in force says of an activity. */
export function agreedInForce({ baselineStart, baselineFinish, baselineBudget }: Activity): Agreed | null {
  if (baselineStart === null && baselineFinish === null && !baselineBudget) return null;
  return { start: baselineStart, finish: baselineFinish, budget: baselineBudget };
}

/** How many activities the baseline in force has, and how many it lacks. */
export function countAgreed(activities: readonly Activity[]): { matched: number; missing: number } {
  const matched = activities.filter(agreedInForce).length;
  return { matched, missing: activities.length - matched };
}

/** All that the baseline in force says of some activities. */
export function allInForce(activities: readonly Activity[]): AgreedActivity[] {
  return activities.flatMap((activity) => {
    const agreed = agreedInForce(activity);
    return agreed ? [{ id: activity.id, code: activity.code, ...agreed }] : [];
  });
}

/** All that a baseline says. */
export function agreedActivities(baseline: Agreement | undefined): AgreedActivity[] {
  if (!baseline) return [];
  const ids = new Map(Object.entries(baseline.ids).map(([id, code]) => [code, id]));
  return Object.keys(baseline.dates).map((code) => ({
    id: ids.get(code) ?? null,
    code,
    ...agreedUnder(baseline, code)!,
  }));
}

/** What a baseline says of activities that are not there any more. */
export function leftOver(baseline: Agreement, activities: readonly Activity[]): AgreedActivity[] {
  const present = byId(activities);
  return agreedActivities(baseline).filter(({ id }) => id === null || !present.has(id));
}

/** An agreement on activities. Several may have one Activity ID, which has passed from one to another since. */
export function agreementOn(activities: readonly AgreedActivity[]): Required<Agreement> {
  // Without a prototype, every Activity ID can be a key.
  const dates: Agreement['dates'] = Object.create(null);
  const ids: Agreement['ids'] = Object.create(null);
  const budgets: NonNullable<Agreement['budgets']> = Object.create(null);
  for (const { id, code: wanted, start, finish, budget } of activities) {
    let code = wanted;
    for (let number = 2; code in dates; number++) code = `${wanted}-${number}`;
    dates[code] = [start, finish];
    if (id !== null) ids[id] = code;
    if (budget) budgets[code] = budget;
  }
  return { dates, ids, budgets };
}
