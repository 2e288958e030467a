import { freeId } from '../../core/portfolio/members';
import type { Activity, Relationship } from '../../core/schedule/activity';
import { entryOf } from '../../core/schedule/grouped-by';
import { clamp } from '../../core/schedule/numbers';
import type { StoredBaseline, WbsNode } from '../../core/schedule/schedule';
import type { Time } from '../../core/schedule/time';
import { decoded } from '../values';
import { children, childText, type XmlElement } from '../xml';
import {
  dateIn,
  flagIn,
  hoursIn,
  mspConstraintTypes,
  mspLinkTypes,
  mspTaskTypes,
  numberIn,
  tenthsPerHour,
} from './forms';
import { spreadSummaryLinks, summaryId } from './summary-links';

interface Tasks {
  activities: Activity[];
  wbs: WbsNode[];
  relationships: Relationship[];
  baselines: StoredBaseline[];
}

/** Summary tasks become the WBS, the others activities. The task that stands for the whole project is left out. */
export function readTasks(list: XmlElement): Tasks {
  const uids = new Set<string>();
  const tasks = children(list, 'Task')
    .filter((task) => childText(task, 'UID') !== '0' && !flagIn(task, 'IsNull'))
    .map((task, index) => ({
      task,
      uid: freeId(childText(task, 'UID') || `row${index}`, uids),
      outline: childText(task, 'OutlineNumber'),
    }));
  const uidsByOutline = new Map(tasks.map(({ outline, uid }) => [outline, uid]));

  const activities: Activity[] = [];
  const wbs: WbsNode[] = [];
  const links: Relationship[] = [];
  const baselineDates = new Map<number, [code: string, dates: [Time | null, Time | null]][]>();
  for (const { task, uid, outline } of tasks) {
    const lastDot = outline.lastIndexOf('.');
    const parent = lastDot > 0 ? uidsByOutline.get(outline.slice(0, lastDot)) : undefined;
    const parentId = parent === undefined ? null : summaryId(parent);
    for (const link of children(task, 'PredecessorLink')) links.push(readLink(link, uid, links.length));
    if (flagIn(task, 'Summary')) {
      const code = childText(task, 'WBS') || outline;
      wbs.push({ id: summaryId(uid), parentId, code, name: childText(task, 'Name'), seq: wbs.length });
      continue;
    }
    const activity = readActivity(task, uid, parentId);
    activities.push(activity);
    for (const baseline of children(task, 'Baseline')) {
      const number = numberIn(baseline, 'Number') ?? -1;
      const dates: [Time | null, Time | null] = [dateIn(baseline, 'Start'), dateIn(baseline, 'Finish')];
      if (number === 0) [activity.baselineStart, activity.baselineFinish] = dates;
      else if (number >= 1 && number <= 10) entryOf(baselineDates, number, () => []).push([activity.code, dates]);
    }
  }

  const baselines = [...baselineDates]
    .sort(([a], [b]) => a - b)
    .map(([number, dates]) => ({
      id: `msp-bl${number}`,
      name: `Baseline ${number}`,
      createdAt: new Date(0).toISOString(),
      dataDate: null,
      dates: Object.fromEntries(dates),
    }));
  return { activities, wbs, relationships: spreadSummaryLinks(links, activities, wbs), baselines };
}

function readActivity(task: XmlElement, uid: string, wbsId: string | null): Activity {
  const rowId = childText(task, 'ID');
  const percent = numberIn(task, 'PercentComplete') ?? 0;
  const actualStart = dateIn(task, 'ActualStart');
  const actualFinish = dateIn(task, 'ActualFinish');
  const isComplete = actualFinish !== null || percent >= 100;
  const hasStarted = actualStart !== null || percent > 0;
  const duration = hoursIn(task, 'Duration');
  const slack = numberIn(task, 'TotalSlack');
  const calendarId = childText(task, 'CalendarUID');
  const constraint = decoded(mspConstraintTypes, childText(task, 'ConstraintType'));
  const activity: Activity = {
    id: uid,
    code: rowId ? `T${rowId}` : `UID${uid}`,
    name: childText(task, 'Name'),
    wbsId,
    type: flagIn(task, 'Milestone') ? 'milestone' : 'task',
    status: isComplete ? 'complete' : hasStarted ? 'in-progress' : 'not-started',
    percentComplete: isComplete ? 100 : clamp(percent, 0, 100),
    start: dateIn(task, 'Start'),
    finish: dateIn(task, 'Finish'),
    baselineStart: null,
    baselineFinish: null,
    actualStart,
    actualFinish,
    totalFloatHours: slack === null ? null : slack / tenthsPerHour,
    originalDurationHours: duration,
    remainingDurationHours: hoursIn(task, 'RemainingDuration') ?? duration,
    critical: flagIn(task, 'Critical'),
    calendarId: calendarId === '' || calendarId === '-1' ? null : calendarId,
    codes: {},
    constraint: constraint ? { type: constraint, date: dateIn(task, 'ConstraintDate') } : null,
  };

  const deadline = dateIn(task, 'Deadline');
  const priority = numberIn(task, 'Priority') ?? 500;
  const notes = childText(task, 'Notes');
  const durationType = decoded(mspTaskTypes, childText(task, 'Type'));
  if (/^\d+$/.test(uid)) activity.mspUid = Number(uid);
  if (durationType) activity.durationType = durationType;
  if (flagIn(task, 'Manual')) activity.taskMode = 'manual';
  if (childText(task, 'Active') === '0') activity.inactive = true;
  if (deadline !== null) activity.deadline = deadline;
  if (priority !== 500) activity.priority = priority;
  if (flagIn(task, 'Estimated')) activity.estimated = true;
  if (flagIn(task, 'EffortDriven')) activity.effortDriven = true;
  if (flagIn(task, 'HideBar')) activity.hideBar = true;
  if (notes) activity.notes = notes;
  return activity;
}

function readLink(link: XmlElement, successorId: string, position: number): Relationship {
  const predecessorId = childText(link, 'PredecessorUID');
  return {
    id: `${predecessorId}-${successorId}-${position}`,
    predecessorId,
    successorId,
    type: decoded(mspLinkTypes, childText(link, 'Type')) ?? 'FS',
    lagHours: (numberIn(link, 'LinkLag') ?? 0) / tenthsPerHour,
  };
}
