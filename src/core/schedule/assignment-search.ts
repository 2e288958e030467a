/*
 * Filters assignments by a typed text, which is compared in lower case with one line of text made
 * from the activity and the resource of each. The resource texts are remembered for a list of
 * resources, so that typing on does not build them again.
 */
import { remembered } from '../../basics/remembered';
import { searchedTexts } from './activity-search';
import { placeOfActivity } from './lookups';
import type { Assignment, Resource } from './resources';
import type { Schedule } from './schedule';

const resourceTexts = remembered(
  (resources: readonly Resource[]) =>
    new Map(resources.map(({ id, code, name }) => [id, `${code} ${name}`.toLowerCase()])),
);

/** The assignments whose activity or resource has a typed text in its code or name; an empty text finds all. */
export function searchAssignments(
  { assignments, activities, resources }: Pick<Schedule, 'assignments' | 'activities' | 'resources'>,
  typed: string,
): readonly Assignment[] {
  const wanted = typed.trim().toLowerCase();
  if (wanted === '') return assignments;
  const ofActivities = searchedTexts(activities);
  const ofResources = resourceTexts(resources);
  return assignments.filter(({ activityId, resourceId }) => {
    const place = placeOfActivity(activities, activityId);
    // An activity or resource that is not found gives a blank, which cannot match by itself
    // because the wanted text is trimmed and not empty.
    const activity = place === undefined ? ' ' : ofActivities[place];
    return `${activity} ${ofResources.get(resourceId) ?? ' '}`.includes(wanted);
  });
}
