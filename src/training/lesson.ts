import type { ReactNode } from 'react';
import type { Activity } from '../core/schedule/activity';
import type { AppConfig, LayoutMode } from '../state/app-config';
import { configStore } from '../state/config-store';
import { type ProjectStoreState, projectStore } from '../state/project-store';

/** The groups in which the learning centre lists the lessons. */
export const trainingCourseGroups = [
  'Getting started',
  'Planning skills',
  'Project controls',
  '4D and reporting',
] as const;

/** The code of the project on which the lessons run. */
export const trainingSampleCode = 'GIS-220';

export const layoutModeLabels: Readonly<Record<LayoutMode, string>> = { p6: 'P6', msp: 'Project', '4d': '4D' };

/** Something on the screen: a selector, of which the first visible match counts, or a function that finds it. */
export type StepTarget<Found = Element> = string | (() => Found | undefined);

/** A guided tour through the application. */
export interface TrainingLesson {
  id: string;
  course: (typeof trainingCourseGroups)[number];
  title: string;
  minutes: number;
  level: 'Beginner' | 'Intermediate';
  summary: string;
  /** What one can do after it. */
  learn: readonly string[];
  /** What has to be open before it begins. */
  needs: { mode?: LayoutMode; sample?: boolean };
  steps: readonly TrainingStep[];
}

/** One idea, with what the user is to do about it. */
export interface TrainingStep {
  title: string;
  body: (context: StepContext) => ReactNode;
  /** What it speaks of, which is ringed on the screen. A range rings several things at once. */
  target?: StepTarget<Element | Range>;
  /** What the user is to do; `done` tells when it has been done, and `showMe` does it. */
  task?: ReactNode;
  done?: (context: StepContext) => boolean;
  /** Gives false, or a promise of it, when it could not do anything. */
  showMe?: (context: StepContext) => unknown;
  /** What has to be there for it, each only together with those before it. */
  needs?: readonly StepNeed[];
  /** Called each time the step is entered, and again when what had been missing is there, or another project. */
  enter?: (context: StepContext) => void;
  quiz?: StepQuiz;
}

/** Something without which a step speaks of nothing. While it is missing, the card says so in place of the task. */
export interface StepNeed {
  isMet: (context: StepContext) => boolean;
  missing: string;
  /** The name of the button that brings it back. */
  button: string;
  bring: (context: StepContext) => unknown;
}

export interface StepQuiz {
  q: string;
  options: readonly string[];
  /** The place of the right option. */
  answer: number;
  explain: string;
}

/** What the steps of one run of a lesson note for each other. */
export interface LessonMemory {
  /** The percent complete that an activity had. */
  percentBefore?: number | undefined;
  /** The activities that the project had. They say nothing about any project that is opened later. */
  known?: { opened: number; ids: ReadonlySet<string> };
  /** How many milestone trackers there were. */
  trackers?: number;
  /** The project, by the number of its opening, that the user lets this lesson change although it is not the sample. */
  mayChange?: number;
}

/** What a step can ask about the application at this moment. */
export interface StepContext {
  s: ProjectStoreState;
  cfg: AppConfig;
  /** The first activity with an Activity ID. */
  act: (code: string) => Activity | undefined;
  /** The selected activity. */
  sel: () => Activity | undefined;
  mem: LessonMemory;
}

export function stepContext(mem: LessonMemory): StepContext {
  const s = projectStore.getState();
  const activities = s.schedule?.activities;
  return {
    s,
    cfg: configStore.getState().config,
    act: (code) => activities?.find((activity) => activity.code === code),
    sel: () => activities?.find(({ id }) => id === s.selectedActivity),
    mem,
  };
}

/** Whether the project of the lessons is open. */
export function isSampleOpen({ schedule }: ProjectStoreState): boolean {
  return schedule?.projectCode === trainingSampleCode;
}
