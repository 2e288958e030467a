import { median, timeOf } from './measure';
import { resourcedProject, schedulingRun } from './projects';

/** The milliseconds of a scheduling run, warmed up. This module is bundled to be run in the browser. */
export function timeOfRun(): number {
  return median(Array.from({ length: 5 }, () => timeOf(() => schedulingRun(resourcedProject()))));
}
