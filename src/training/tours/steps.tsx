import type { ReactNode } from 'react';
import { formatDay } from '../../basics/dates';
import type { Activity } from '../../core/schedule/activity';
import { showLayout } from '../../panes/layout-switch';
import type { LayoutMode } from '../../state/app-config';
import { projectStore } from '../../state/project-store';
import { askToConfirm } from '../../ui/dialogs/questions';
import { delayMs } from '../../ui/timing';
import {
  isSampleOpen,
  layoutModeLabels,
  type StepContext,
  type StepNeed,
  type StepQuiz,
  type TrainingStep,
} from '../lesson';
import {
  clickTarget,
  findAndSelect,
  isLowerTabActive,
  lowerPaneView,
  lowerTab,
  railButton,
  setFieldValue,
} from '../targets';
import { activitiesWindow, bottomPaneOpen, rowOf } from './needs';
import { bottomViewChoice, filterChoice, findBox, layoutSwitch } from './screen';

// What several tours ask for. Each gives the parts of a step that do not depend on its texts.

type Doing = Pick<TrainingStep, 'target' | 'needs' | 'done' | 'showMe'> & { task: ReactNode };

export function openTab(label: string, needs: readonly StepNeed[]): Doing {
  return {
    target: lowerTab(label),
    needs,
    task: `Click the ${label} tab.`,
    done: () => isLowerTabActive(label),
    showMe: () => clickTarget(lowerTab(label)),
  };
}

export function setFilter(kind: string, label: string): Doing {
  return {
    target: filterChoice,
    needs: activitiesWindow,
    task: `Set the Filter to ${label}.`,
    done: ({ s }) => s.ganttFilter.kind === kind,
    showMe: () => setFieldValue(filterChoice, kind),
  };
}

export function chooseBottomView(view: string, label: string): Doing {
  return {
    target: bottomViewChoice,
    needs: bottomPaneOpen,
    task: `Choose ${label} in this list.`,
    done: () => lowerPaneView() === view,
    showMe: () => setFieldValue(bottomViewChoice, view),
  };
}

export function switchLayout(mode: LayoutMode, keys: string): Doing {
  return {
    target: layoutSwitch,
    task: `Click ${layoutModeLabels[mode]} in the layout switch, or press ${keys}.`,
    done: ({ s, cfg }) => cfg.mode === mode && s.view === 'workspace',
    showMe: () => showLayout(mode),
  };
}

/** The run itself belongs to the user: showing it ends at the dialog. */
export function pressSchedule(isDone: NonNullable<TrainingStep['done']>): Doing {
  return {
    target: railButton('Schedule'),
    needs: activitiesWindow,
    task: 'Click Schedule on the Command bar, or press F9. Then press Schedule in the dialog.',
    done: isDone,
    showMe: () => clickTarget(railButton('Schedule')),
  };
}

export function selectByFinding(code: string): Doing {
  return {
    target: findBox,
    needs: rowOf(code),
    task: (
      <>
        Type <Id>{code}</Id> into the find box, then click its row.
      </>
    ),
    done: ({ sel }) => sel()?.code === code,
    showMe: () => findAndSelect(code),
  };
}

/** An Activity ID, which no line break may divide. */
export function Id({ children }: { children: string }) {
  return <span className="activity-id">{children}</span>;
}

/** A date, which no line break may divide either. */
export function Day({ at }: { at: number | null | undefined }) {
  return <b className="activity-day">{formatDay(at) || '–'}</b>;
}

/** Takes back a search that was left behind: it would hide the rows that the next steps speak of. */
export function clearSearch({ s }: StepContext): void {
  if (s.ganttFilter.text !== '') setFieldValue(findBox, '');
}

/** Selects an activity, if there is one: the table scrolls to it, and the details are about it. */
export function showActivity(activity: Activity | undefined): void {
  if (activity) projectStore.getState().selectActivity(activity.id);
}

/** The right answer is always the second. */
export function quizStep(title: string, lead: string, quiz: Omit<StepQuiz, 'answer'>): TrainingStep {
  return { title, body: () => <p>{lead}</p>, quiz: { ...quiz, answer: 1 } };
}

/**
 * Edits an activity through the tab of its details that has the fields; tells whether it could. One that is no longer
 * selected by then is left alone.
 */
export async function editActivity(
  context: StepContext,
  activity: Activity | undefined,
  tab: string,
  edit: () => boolean | Promise<boolean>,
): Promise<boolean> {
  if (!activity || !(await mayChangeProject(context))) return false;
  projectStore.getState().selectActivity(activity.id);
  await delayMs(50);
  clickTarget(lowerTab(tab));
  await delayMs(200);
  return projectStore.getState().selectedActivity === activity.id && (await edit());
}

/** Whether a step may change the open project: always the sample, another one only with a yes. */
export async function mayChangeProject({ s, mem }: StepContext): Promise<boolean> {
  if (!s.schedule) return false;
  if (isSampleOpen(s) || mem.mayChange === s.opened) return true;
  const question = `${s.schedule.projectCode} is open, not the sample project. May this lesson change it?`;
  if (!(await askToConfirm(question))) return false;
  mem.mayChange = s.opened;
  return true;
}
