import { rememberedTogether } from '../../basics/remembered';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import { projectStore } from '../../state/project-store';
import { useTraining } from '../../state/training-store';
import type { StepContext, StepNeed } from '../lesson';
import { clickTarget, lowerTab, railButton } from '../targets';
import { activityDetails } from './needs';
import { mayChangeProject } from './steps';

/** Notes which activities the open project has before the one for practice is added. */
export function noteActivities({ s, mem }: StepContext): void {
  if (mem.known?.opened === s.opened) return;
  mem.known = { opened: s.opened, ids: new Set(s.schedule?.activities.map(({ id }) => id)) };
}

/** The activity that has been added for practice. */
export function practiceActivity({ s, mem }: StepContext): Activity | undefined {
  const { practice } = useTraining.getState();
  const activities = s.schedule?.activities ?? [];
  const kept = practice !== undefined && findActivity(activities, practice);
  if (kept) return kept;
  // In a project that was opened since, every activity would look new.
  return mem.known?.opened === s.opened ? firstUnknown(activities, mem.known.ids) : undefined;
}

/** Enters a step about that activity, which is known by its id from then on, also after a reload. */
export function enterPractice(tab?: string): (context: StepContext) => void {
  return (context) => {
    const activity = practiceActivity(context);
    if (activity) useTraining.getState().setPractice(activity.id);
    if (tab) clickTarget(lowerTab(tab));
  };
}

/** Adds it after a given activity, as the Command bar does; tells whether that was possible. */
export async function addPracticeActivity(context: StepContext, after?: Activity): Promise<boolean> {
  if (!(await mayChangeProject(context))) return false;
  noteActivities(context);
  if (after) projectStore.getState().selectActivity(after.id);
  return clickTarget(railButton('Add'));
}

/** The details of the activity that was added for practice. */
export const practiceDetails: readonly StepNeed[] = [
  ...activityDetails,
  {
    isMet: (context) => practiceActivity(context) !== undefined,
    missing: 'The activity that you added for practice is gone.',
    button: 'Add it again',
    bring: (context) => addPracticeActivity(context, context.act('C-5000')),
  },
  {
    isMet: (context) => context.sel()?.id === practiceActivity(context)?.id,
    missing: 'Your new activity is no longer selected.',
    button: 'Select it',
    bring: (context) => projectStore.getState().selectActivity(practiceActivity(context)!.id),
  },
];

const firstUnknown = rememberedTogether((activities: readonly Activity[], known: ReadonlySet<string>) =>
  activities.find(({ id }) => !known.has(id)),
);
