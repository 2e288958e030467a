import type { Steps } from '../../basics/steps';
import { pathTo, treePaths } from '../../basics/tree';
import type { Activity } from '../../core/schedule/activity';
import { byId, wbsTree } from '../../core/schedule/lookups';
import { sameWork, type Work } from '../../core/schedule/same-work';
import type { Schedule, WbsNode, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { readXerScheduleInSteps } from '../xer/read-schedule';

/**
 * What was deleted in a plan of P6 and is in a file of Microsoft Project, as P6 has it. Activities are known by their names, and have
 * the numbers of the file.
 */
export function* deletedWorkInSteps(project: Schedule, source: XerTables, file: Schedule): Steps<Schedule> {
  const TASK = rowsOf(source, 'TASK').filter(({ task_id }) => !byId(project.activities).has(task_id));
  const inP6 = yield* readXerScheduleInSteps({ ...source, TASK, TASKPRED: [] }, { projectId: project.projectId });
  const numbers = new Set(project.activities.map(({ mspUid }) => mspUid));
  const strangers = file.activities.filter(({ mspUid }) => !numbers.has(mspUid));
  // Where no number is known, all are strangers.
  const isKnown = strangers.length < file.activities.length;
  const { places } = sameWork(worksIn(inP6.wbs, inP6.activities), worksIn(file.wbs, isKnown ? strangers : []));
  const activities = inP6.activities.flatMap((one, place) =>
    places[place] < 0 ? [] : { ...one, mspUid: strangers[places[place]].mspUid! },
  );
  const above = new Set(activities.flatMap(({ wbsId }) => pathTo(wbsTree(inP6.wbs), wbsId)));
  return {
    ...inP6,
    activities,
    wbs: inP6.wbs.filter((element) => above.has(element)),
    assignments: inP6.assignments.filter(({ activityId }) => byId(activities).has(activityId)),
  };
}

function worksIn(wbs: readonly WbsNode[], activities: readonly Activity[]): Work[] {
  const paths = treePaths(wbsTree(wbs), ({ name }) => name, '\n');
  return activities.map(({ name, wbsId }) => ({ name, place: paths.get(wbsId ?? ''), numbers: [] }));
}
