import type { TrainingLesson } from '../lesson';
import { activityTour } from './activity';
import { baselineTour } from './baseline';
import { criticalPathTour } from './critical-path';
import { dashboardTour } from './dashboards';
import { earnedValueTour } from './earned-value';
import { logicTour } from './logic';
import { orientationTour } from './orientation';
import { projectLayoutTour } from './project-layout';
import { simulationTour } from './simulation';
import { updateTour } from './update';

/** The lessons in the order in which they follow each other. */
export const trainingLessons: readonly TrainingLesson[] = [
  orientationTour,
  activityTour,
  criticalPathTour,
  updateTour,
  baselineTour,
  earnedValueTour,
  logicTour,
  projectLayoutTour,
  simulationTour,
  dashboardTour,
];
