import { entryOf } from '../../../basics/grouping';
import type { Activity, ActivityType } from '../../schedule/activity';
import { countedActivities } from '../../schedule/counted';
import { byId } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import type { ElementLink, ModelElement } from '../records';

/** What is amiss between a schedule and its model. Only a link with both of its ends counts as one. */
export interface LinkCheck {
  unlinkedActivities: Activity[];
  /** Those that no activity ever shows; inactive ones show nothing. */
  unlinkedElements: ModelElement[];
  /** Links whose activity is missing. */
  orphanActivityLinks: ElementLink[];
  /** Links whose element is missing from a loaded model. */
  orphanElementLinks: ElementLink[];
  duplicateInstalls: { element: ModelElement; activities: Activity[] }[];
  /** The linked shares, from 0 to 1; null where there is nothing to link. */
  coverage: { activities: number | null; elements: number | null };
}

/** The activities that are expected to have something to show. */
const linkableActivityTypes: readonly ActivityType[] = ['task', 'resource-dependent'];

export function checkLinks(
  schedule: Schedule,
  elements: readonly ModelElement[],
  links: readonly ElementLink[],
): LinkCheck {
  const activitiesById = byId(schedule.activities);
  const elementsById = byId(elements);
  const orphanActivityLinks: ElementLink[] = [];
  const orphanElementLinks: ElementLink[] = [];
  const linked = new Set<Activity | ModelElement>();
  const installers = new Map<ModelElement, Activity[]>();
  for (const link of links) {
    const activity = activitiesById.get(link.activityId);
    const element = elementsById.get(link.elementId);
    if (!activity) orphanActivityLinks.push(link);
    // A saved project opens without its model, and its links wait for it.
    if (!element && elements.length > 0) orphanElementLinks.push(link);
    if (!activity || activity.inactive || !element) continue;
    linked.add(activity).add(element);
    if (link.profileId === 'install') entryOf(installers, element, () => []).push(activity);
  }

  const duplicateInstalls: LinkCheck['duplicateInstalls'] = [];
  for (const [element, all] of installers) {
    if (all.some((activity) => activity !== all[0])) duplicateInstalls.push({ element, activities: [...new Set(all)] });
  }
  const work = countedActivities(schedule.activities).filter(({ type }) => linkableActivityTypes.includes(type));
  const unlinkedActivities = work.filter((activity) => !linked.has(activity));
  const unlinkedElements = elements.filter((element) => !linked.has(element));
  return {
    unlinkedActivities,
    unlinkedElements,
    orphanActivityLinks,
    orphanElementLinks,
    duplicateInstalls,
    coverage: { activities: linkedShare(work, unlinkedActivities), elements: linkedShare(elements, unlinkedElements) },
  };
}

function linkedShare(all: readonly unknown[], unlinked: readonly unknown[]): number | null {
  return all.length === 0 ? null : (all.length - unlinked.length) / all.length;
}
