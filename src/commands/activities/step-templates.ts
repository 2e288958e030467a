import { counted } from '../../basics/texts';
import { addStepsFromTemplate, withStepTemplate } from '../../core/edits/steps';
import type { Activity } from '../../core/schedule/activity';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder } from '../../state/table-rows';
import { words } from '../../state/terms';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { askForName } from '../questions';

/** Gives the steps of a template to the given activity, and to all others that are selected and can be seen. */
export function applyStepTemplate(name: string, activityId: string): void {
  const { schedule } = projectStore.getState();
  if (!schedule) return;
  const ids = new Set([activityId, ...selectedInTableOrder()]);
  const { schedule: changed, changed: count } = addStepsFromTemplate(schedule, name, ids);
  if (!commitSchedule(() => changed, `Step template ${name}`)) return;
  setStatusText(`Added the ${name} steps to ${counted(count, words().activity)}.`);
}

/** Keeps the steps of an activity as a template, after asking what to call it. */
export async function saveStepTemplate({ name: proposal, steps = [] }: Activity): Promise<void> {
  const name = await askForName('Save these steps as a template named:', proposal);
  if (name) commitSchedule((schedule) => withStepTemplate(schedule, name, steps), 'Save step template');
}
