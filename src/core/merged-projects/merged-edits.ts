import { changedFields } from '../../basics/unchanged';
import type { Schedule } from '../schedule/schedule';
import { mergedListFields } from '../schedule/shared-lists';

/** What finds its way back to the single projects when it is changed while several are open as one. */
const carriedFields: ReadonlySet<string> = new Set<keyof Schedule>([
  'activities',
  'wbs',
  'relationships',
  'assignments',
  'registers',
  ...mergedListFields,
  'dataDate',
  'noStatusDate',
  'baselines',
  'compareBaselines',
  'scheduleOptions',
  'levelingOptions',
  'projects',
]);

/** Why a change cannot be made while several projects are open as one; null when it can. */
export function refusalWhileMerged(before: Schedule, after: Schedule): string | null {
  if (!before.projects?.length || !after.projects?.length) return null;
  return changedFields(before, after).every((field) => carriedFields.has(field))
    ? null
    : 'This belongs to a single project, and several are open. Open that project alone to change it.';
}
