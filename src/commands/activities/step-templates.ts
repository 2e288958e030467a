import { counted } from '../../basics/texts';
import { addStepsFromTemplate, withStepTemplate } from '../../core/edits/steps';
import type { Activity } from '../../core/schedule/activity';
import { projectStore } from '../../state/project-store';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { askForName } from '../questions';

/** Gives the steps of a template to all selected activities, or to the given one when no others are. */
export function applyStepTemplate(name: string, activityId: string): void {
  const { schedule, selectedActivities } = projectStore.getState();
  if (!schedule) return;
  const ids = selectedActivities.size > 1 ? selectedActivities : [activityId];
  const { schedule: changed, changed: count } = addStepsFromTemplate(schedule, name, ids);
  if (!commitSchedule(() => changed, `Step template ${name}`)) return;
  setStatusText(`Added the ${name} steps to ${counted(count, 'activity')}.`);
}

/** Keeps the steps of an activity as a template, after asking what to call it. */
export async function saveStepTemplate({ name: proposal, steps = [] }: Activity): Promise<void> {
  const name = await askForName('Save these steps as a template named:', proposal);
  if (name) commitSchedule((schedule) => withStepTemplate(schedule, name, steps), 'Save step template');
}
