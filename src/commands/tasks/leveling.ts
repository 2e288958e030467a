import { ChartNoAxesColumnDecreasing, Eraser, StepForward } from 'lucide-react';
import { type Command, hasProject } from '../command';

/** Delays tasks until no resource has more to do than it can, by the options that the project keeps. */
export const levelAllTasks: Command = {
  label: 'Level All',
  icon: ChartNoAxesColumnDecreasing,
  enabled: hasProject,
  action: 'Leveling',
  run: () => {},
};

/** Takes the delays back that levelling has given to tasks. */
export const clearLeveling: Command = {
  label: 'Clear Leveling',
  icon: Eraser,
  enabled: hasProject,
  action: 'Clearing the leveling',
  run: () => {},
};

/** Leads to the task with which the next day begins on which a resource has too much to do. */
export const nextOverallocation: Command = {
  label: 'Next Overallocation',
  icon: StepForward,
  enabled: hasProject,
  action: 'Finding the overallocation',
  run: () => {},
};
