/*
 * Turns the Task elements of an MSPDI file into activities, WBS nodes, links and baselines. Tasks
 * are added one at a time in file order, and what may point to a later task is only noted: parents
 * by outline number, lags in percent, links of summary tasks. A call of finish after the last task
 * resolves these, in an order that matters. Records are shared between the internal lists, so a
 * change made through one list shows in the others.
 */
import { entryOf } from '../../basics/grouping';
import { freeId } from '../../basics/ids';
import { clamp } from '../../basics/numbers';
import type { Activity, Relationship } from '../../core/schedule/activity';
import { type AgreedActivity, agreementOn } from '../../core/schedule/baselines';
import { withoutMarks } from '../../core/schedule/run-marks';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';
import { decoded } from '../values';
import { children, childText, type XmlElement } from '../xml';
import {
  budgetIn,
  flagIn,
  hoursIn,
  isElapsedFormat,
  isPercentFormat,
  mspConstraintTypes,
  mspDateIn,
  mspLinkTypes,
  mspTaskTypes,
  numberIn,
  tenthsPerHour,
} from './forms';
import type { Interruption } from './place-tasks';
import { spreadSummaryLinks, summaryId } from './summary-links';

type TasksRead = Required<Pick<Schedule, 'activities' | 'wbs' | 'relationships' | 'baselines'>> & {
  interruptions: readonly Interruption[];
};

/** Takes the tasks of a file one by one. Summary tasks become the WBS, the others activities. */
export class TaskReader {
  readonly #activities: Activity[] = [];
  readonly #wbs: WbsNode[] = [];
  readonly #links: Relationship[] = [];
  /**
   * Keyed by baseline number, from 1 to 10. Number 0 goes straight onto its activity instead.
   */
  readonly #baselines = new Map<number, AgreedActivity[]>();
  readonly #interruptions: Interruption[] = [];
  /**
   * Hours by task id, summary tasks included, as a lag in percent may refer to one of those too.
   */
  readonly #durations = new Map<string, number>();
  /** Lags that are told as a share of the duration of their predecessor, which may come later in the file. */
  readonly #percentLags: [Relationship, percent: number][] = [];
  readonly #uids = new Set<string>();
  readonly #nodesByOutline = new Map<string, string>();
  /** The activities and nodes with their outline numbers: a summary task may come after what stands under it. */
  readonly #placed: [Activity | WbsNode, outline: string][] = [];

  /** Empty rows and the task that stands for the whole project are left out. */
  add(task: XmlElement): void {
    if (childText(task, 'UID') === '0' || flagIn(task, 'IsNull')) return;
    // A task without a UID is kept under an id made from the size of the set, such as row3.
    const uid = freeId(childText(task, 'UID') || `row${this.#uids.size}`, this.#uids);
    const outline = childText(task, 'OutlineNumber');
    this.#durations.set(uid, hoursIn(task, 'Duration') ?? 0);
    for (const link of children(task, 'PredecessorLink')) this.#addLink(link, uid);
    const record = flagIn(task, 'Summary') ? this.#addNode(task, uid, outline) : this.#addActivity(task, uid);
    // Pushed only after the record was made: until then the length of this list is the position of
    // the task, which nodes and activities alike take as their seq. The first gets 0.
    this.#placed.push([record, outline]);
  }

  finish(): TasksRead {
    for (const [record, outline] of this.#placed) {
      const parentId = this.#nodeAbove(outline);
      // Activities carry the wbsId key from the start, if only as null, and nodes do not, so the
      // key tells them apart.
      if ('wbsId' in record) record.wbsId = parentId;
      else record.parentId = parentId;
    }
    // Must come before the links are spread, which copies them with their lag. A predecessor of 40
    // hours at 50 percent gives a lag of 20 hours, replacing the provisional figure from readLink.
    // An unknown predecessor gives 0.
    for (const [link, percent] of this.#percentLags) {
      link.lagHours = ((this.#durations.get(link.predecessorId) ?? 0) * percent) / 100;
    }
    // The map keeps the order in which the numbers were first met, hence the sort. No creation
    // time is read, so a fixed one is set and the same file gives the same baselines.
    const baselines = [...this.#baselines]
      .sort(([a], [b]) => a - b)
      .map(([number, agreed]) => ({
        id: `msp-bl${number}`,
        name: `Baseline ${number}`,
        createdAt: new Date(0).toISOString(),
        dataDate: null,
        ...agreementOn(agreed),
      }));
    // Needs the parents set above, since it climbs from wbsId through parentId to find the
    // activities under a summary task.
    const relationships = spreadSummaryLinks(this.#links, this.#activities, this.#wbs);
    return {
      activities: this.#activities,
      wbs: this.#wbs,
      relationships,
      baselines,
      interruptions: this.#interruptions,
    };
  }

  /** The nearest summary task above an outline number: some files skip levels, or do not mark a task as a summary. */
  #nodeAbove(outline: string): string | null {
    // Cuts off one level at a time: for 1.2.3 it tries 1.2, then 1. The full number is not tried,
    // so a summary task does not find itself. A number without a dot ends at null, the top level.
    for (let dot = outline.lastIndexOf('.'); dot > 0; dot = outline.lastIndexOf('.', dot - 1)) {
      const node = this.#nodesByOutline.get(outline.slice(0, dot));
      if (node !== undefined) return node;
    }
    return null;
  }

  #addNode(task: XmlElement, uid: string, outline: string): WbsNode {
    const code = childText(task, 'WBS') || outline;
    // The id is prefixed while links keep the bare uid; spreadSummaryLinks applies summaryId again
    // to match the two.
    const node = { id: summaryId(uid), parentId: null, code, name: childText(task, 'Name'), seq: this.#placed.length };
    this.#wbs.push(node);
    this.#nodesByOutline.set(outline, node.id);
    return node;
  }

  #addLink(element: XmlElement, successorId: string): void {
    const link = readLink(element, successorId, this.#links.length);
    this.#links.push(link);
    if (isPercentFormat(numberIn(element, 'LagFormat'))) {
      // Holds the same object as the list of links, so that finish can correct the lag in place.
      this.#percentLags.push([link, numberIn(element, 'LinkLag') ?? 0]);
    }
  }

  #addActivity(task: XmlElement, uid: string): Activity {
    const activity = readActivity(task, uid);
    activity.seq = this.#placed.length;
    this.#activities.push(activity);
    // Only work in progress can be interrupted here. Without a Stop the interruption begins and
    // ends at Resume, so it has no length.
    const resume = activity.status === 'in-progress' ? mspDateIn(task, 'Resume') : null;
    if (resume !== null) this.#interruptions.push({ activity, stop: mspDateIn(task, 'Stop') ?? resume, resume });
    for (const baseline of children(task, 'Baseline')) {
      // A baseline without a number becomes -1 and is dropped, as is one above 10.
      const number = numberIn(baseline, 'Number') ?? -1;
      const start = mspDateIn(baseline, 'Start');
      const finish = mspDateIn(baseline, 'Finish');
      const budget = budgetIn(baseline);
      if (number === 0) {
        activity.baselineStart = start;
        activity.baselineFinish = finish;
        if (budget) activity.baselineBudget = budget;
      } else if (number >= 1 && number <= 10) {
        const { id, code } = activity;
        entryOf(this.#baselines, number, () => []).push({ id, code, start, finish, budget });
      }
    }
    return activity;
  }
}

function readActivity(task: XmlElement, uid: string): Activity {
  const rowId = childText(task, 'ID');
  const percent = numberIn(task, 'PercentComplete') ?? 0;
  const actualStart = mspDateIn(task, 'ActualStart');
  const actualFinish = mspDateIn(task, 'ActualFinish');
  // Either sign is enough: an actual finish at 90 percent reads as complete, and so does 100
  // percent without an actual finish. Complete work is then set to 100.
  const isComplete = actualFinish !== null || percent >= 100;
  const hasStarted = actualStart !== null || percent > 0;
  const duration = hoursIn(task, 'Duration');
  const calendarId = childText(task, 'CalendarUID');
  const constraint = decoded(mspConstraintTypes, childText(task, 'ConstraintType'));
  const isMarked = flagIn(task, 'Milestone');
  // The parent, the seq and the baseline fields are filled in later by TaskReader.
  const activity: Activity = {
    id: uid,
    code: rowId ? `T${rowId}` : `UID${uid}`,
    name: childText(task, 'Name'),
    wbsId: null,
    type: isMarked && !duration ? 'milestone' : 'task',
    status: isComplete ? 'complete' : hasStarted ? 'in-progress' : 'not-started',
    percentComplete: isComplete ? 100 : clamp(percent, 0, 100),
    start: mspDateIn(task, 'Start'),
    finish: mspDateIn(task, 'Finish'),
    baselineStart: null,
    baselineFinish: null,
    actualStart,
    actualFinish,
    totalFloatHours: slackIn(task, 'TotalSlack'),
    originalDurationHours: duration,
    remainingDurationHours: hoursIn(task, 'RemainingDuration') ?? duration,
    critical: flagIn(task, 'Critical'),
    calendarId: calendarId === '' || calendarId === '-1' ? null : calendarId,
    codes: {},
    constraint: constraint ? { type: constraint, date: mspDateIn(task, 'ConstraintDate') } : null,
  };

  const lateStart = mspDateIn(task, 'LateStart');
  const lateFinish = mspDateIn(task, 'LateFinish');
  const freeFloat = slackIn(task, 'FreeSlack');
  const physicalPercent = numberIn(task, 'PhysicalPercentComplete');
  const deadline = mspDateIn(task, 'Deadline');
  const priority = numberIn(task, 'Priority') ?? 500;
  const notes = childText(task, 'Notes');
  const durationType = decoded(mspTaskTypes, childText(task, 'Type'));
  // An id made up for a task without a UID is not numeric and leaves mspUid unset, so assignUids
  // finds no number to keep there.
  if (/^\d+$/.test(uid)) activity.mspUid = Number(uid);
  if (durationType) activity.durationType = durationType;
  if (flagIn(task, 'Manual')) activity.taskMode = 'manual';
  // Compared with 0 itself, because a file that leaves the element out means an active task.
  if (childText(task, 'Active') === '0') activity.inactive = true;
  if (lateStart !== null) activity.lateStart = lateStart;
  if (lateFinish !== null) activity.lateFinish = lateFinish;
  if (freeFloat !== null) activity.freeFloatHours = freeFloat;
  // Microsoft Project writes 0 for every task of which nobody has measured it.
  if (physicalPercent) activity.physicalPercent = clamp(physicalPercent, 0, 100);
  if (deadline !== null) activity.deadline = deadline;
  if (priority !== 500) activity.priority = priority;
  // A milestone that takes time stays of type task and only keeps the mark.
  if (isMarked && duration) activity.markedMilestone = true;
  if (flagIn(task, 'Estimated')) activity.estimated = true;
  if (isElapsedFormat(numberIn(task, 'DurationFormat'))) activity.elapsed = true;
  if (flagIn(task, 'EffortDriven')) activity.effortDriven = true;
  if (flagIn(task, 'HideBar')) activity.hideBar = true;
  if (notes) activity.notes = notes;
  return activity.inactive ? withoutMarks(activity) : activity;
}

function slackIn(task: XmlElement, name: string): number | null {
  const slack = numberIn(task, name);
  // A missing slack stays null, as 0 would claim that there is none to spare.
  return slack === null ? null : slack / tenthsPerHour;
}

function readLink(link: XmlElement, successorId: string, position: number): Relationship {
  const predecessorId = childText(link, 'PredecessorUID');
  const isElapsed = isElapsedFormat(numberIn(link, 'LagFormat'));
  // The position keeps ids apart when a file links the same two tasks twice. A type that cannot be
  // decoded counts as FS.
  return {
    id: `${predecessorId}-${successorId}-${position}`,
    predecessorId,
    successorId,
    type: decoded(mspLinkTypes, childText(link, 'Type')) ?? 'FS',
    lagHours: (numberIn(link, 'LinkLag') ?? 0) / tenthsPerHour,
    ...(isElapsed && { elapsedLag: true }),
  };
}
