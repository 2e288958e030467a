import { Link } from 'lucide-react';
import { counted } from '../../basics/texts';
import { mergeLinks, unlinkElements } from '../../core/model/linking/element-links';
import { profileOrFirst } from '../../core/model/profiles';
import type { Activity } from '../../core/schedule/activity';
import { ganttFilterTest } from '../../core/schedule/gantt-filter';
import { findActivity } from '../../core/schedule/lookups';
import { readStoredText, writeStoredText } from '../../platform/local-storage';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { sayHidden } from '../activities/selection';
import type { Command } from '../command';
import { isLossConfirmed } from '../questions';

/* What joins a project to its model, such as links and splits, has no undo: whatever takes several of them asks first. */

/** Under this key the browser keeps the id of the profile that was last chosen for links made by hand. */
const linkProfileKey = 'vantrel.linkProfile';

export const storedLinkProfile = () => readStoredText(linkProfileKey);

export const storeLinkProfile = (profileId: string) => writeStoredText(linkProfileKey, profileId);

/** The activity that the selected elements would be linked to. */
export function activityToLink({ schedule, selectedActivity }: ProjectStoreState): Activity | undefined {
  return schedule && selectedActivity !== null ? findActivity(schedule.activities, selectedActivity) : undefined;
}

/** Links the selected elements to the selected activity under a profile, or under the first if there is no such one. */
export function linkSelectedElements(profileId: string): void {
  const project = projectStore.getState();
  const { selectedElements, profiles, links, setLinks, setStatus } = project;
  const activity = activityToLink(project);
  if (!activity || selectedElements.size === 0) return;
  const profile = profileOrFirst(profiles, profileId);
  const added = [...selectedElements].map((elementId) => ({
    elementId,
    activityId: activity.id,
    profileId: profile.id,
  }));
  setLinks(mergeLinks(links, added));
  setStatus(`Linked ${counted(added.length, 'element')} to ${activity.code} (${profile.name}).`);
}

/** The same without the tab in which a profile is chosen. Who never chose one there installs. */
export const linkByKeys: Command = {
  label: 'Link selection to task',
  icon: Link,
  keys: ['Ctrl+Shift+A'],
  enabled: (project) => activityToLink(project) !== undefined && project.selectedElements.size > 0,
  hint: () => 'To link: select elements in the 3D view and one task, then push Ctrl+Shift+A.',
  action: 'Linking',
  run: () => {
    const { schedule, selectedActivity, leftTab, ganttFilter } = projectStore.getState();
    const activity = findActivity(schedule!.activities, selectedActivity!)!;
    // The other tabs name the selected activity.
    if (leftTab === 'gantt' && !ganttFilterTest(ganttFilter)(activity)) sayHidden();
    else linkSelectedElements(storedLinkProfile() ?? 'install');
  },
};

/** Removes the links of the selected elements to the selected activity. They are soon made again, so nothing is asked. */
export function unlinkFromActivity(): void {
  const project = projectStore.getState();
  const activity = activityToLink(project);
  if (!activity) return;
  project.setLinks(unlinkElements(project.links, project.selectedElements, activity.id));
  project.setStatus(`Unlinked selection from ${activity.code}.`);
}

/** Removes all links of the selected elements; several only after a question. */
export async function unlinkFromAll(): Promise<void> {
  const { links, selectedElements, setLinks, setStatus } = projectStore.getState();
  const count = links.length - unlinkElements(links, selectedElements).length;
  const question = `Remove ${counted(count, 'link')} of the selected elements? This cannot be undone.`;
  if (count > 1 && !(await isLossConfirmed(question))) return;
  // Rules that are running may have made links meanwhile.
  setLinks(unlinkElements(projectStore.getState().links, selectedElements));
  setStatus('Removed all links from selection.');
}
