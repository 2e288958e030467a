import { eachInSteps, type Steps } from '../../basics/steps';
import type { Time } from '../../basics/time';
import { sameJson } from '../../basics/unchanged';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule, XerRow } from '../../core/schedule/schedule';
import { rowsOf, xerSourceOf } from '../../core/schedule/xer-source';
import { readTask } from './read-activities';
import { identified, numberOf, parseXerDate, parseXerNumber } from './rows';
import { headerTable } from './tables';

/** How far an activity is. */
export interface Progress {
  actualStart: Time | null;
  actualFinish: Time | null;
  /** Working hours; null when nothing is known of them. */
  remainingHours: number | null;
  /** 0 to 100. */
  percent: number;
}

/** What P6 had of a project's progress when that was imported. */
export interface ImportedProgress {
  /** Stands for the import; empty where that was not noted. */
  importId: string;
  /** The activities of which the project says something else by now. P6 has the rest as the project does. */
  changed: { id: string; progress: Progress }[];
}

/** The fields of an activity that tell its progress. */
export type ActivityProgress = Pick<
  Activity,
  | 'id'
  | 'code'
  | 'status'
  | 'percentComplete'
  | 'physicalPercent'
  | 'actualStart'
  | 'actualFinish'
  | 'originalDurationHours'
  | 'remainingDurationHours'
>;

type Imported = Pick<Schedule, 'projectId' | 'sourceXer'> & { activities: readonly ActivityProgress[] };

/** Reads it from the tables that the project came with; null when it has none. */
export function* importedProgress(project: Imported): Steps<ImportedProgress | null> {
  const source = xerSourceOf(project);
  if (!source) return null;
  const rows = new Map(identified(rowsOf(source, 'TASK'), 'task_id').map((row) => [row.task_id, row]));
  const changed: ImportedProgress['changed'] = [];
  const compare = (activity: ActivityProgress) => {
    const { id } = activity;
    const row = rows.get(id);
    if (row && sameJson(progressIn(activity), progressIn(readTask(row)))) return;
    changed.push({ id, progress: row ? progressInRow(row) : notBegun(activity) });
  };
  yield* eachInSteps(project.activities, compare);
  return { importId: rowsOf(source, headerTable)[0]?.import ?? '', changed };
}

export function progressIn(activity: ActivityProgress): Progress {
  const { status, percentComplete, physicalPercent, actualStart, actualFinish, remainingDurationHours } = activity;
  return {
    actualStart,
    actualFinish,
    remainingHours: status === 'complete' ? 0 : remainingDurationHours,
    // P6 knows what was measured before the work has begun, which is not yet its progress here.
    percent: status === 'not-started' ? (physicalPercent ?? percentComplete) : percentComplete,
  };
}

/** An activity that was added here may have got to P6 in a file. */
function notBegun({ originalDurationHours }: ActivityProgress): Progress {
  return { actualStart: null, actualFinish: null, remainingHours: originalDurationHours, percent: 0 };
}

/** As P6 has it. What is made of that here can differ, such as the percentage of complete work. */
function progressInRow(row: XerRow): Progress {
  return {
    actualStart: parseXerDate(row.act_start_date),
    actualFinish: parseXerDate(row.act_end_date),
    remainingHours: parseXerNumber(row.remain_drtn_hr_cnt),
    percent: numberOf(row, 'phys_complete_pct'),
  };
}
