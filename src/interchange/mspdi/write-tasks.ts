/*
 * Writes the tasks of a schedule into Microsoft Project's XML, one per outline row and in row
 * order. The generator first prepares lookups that serve the whole run, then numbers each row from
 * its depth. A WBS row becomes a summary task with few elements, while an activity gets its full
 * set, followed by its links and baselines. UIDs must be given out beforehand, as links name their
 * predecessors by them.
 */
import { groupedBy } from '../../basics/grouping';
import { type Activity, isMilestone } from '../../core/schedule/activity';
import { hasOnlyPlannedDates } from '../../core/schedule/assigned-baseline';
import { type Agreed, agreedInForce, agreedOn } from '../../core/schedule/baselines';
import { byId, calendarIdAmongAll } from '../../core/schedule/lookups';
import type { OutlineRow } from '../../core/schedule/outline';
import { physicalPercentOf } from '../../core/schedule/percent-complete';
import type { Schedule, StoredBaseline } from '../../core/schedule/schedule';
import { encoded } from '../values';
import type { XmlWriter } from '../xml';
import {
  durationFormatOf,
  formatMspCost,
  formatMspDate,
  formatMspDuration,
  formatMspFlag,
  mspConstraintTypes,
  mspLinkTypes,
  mspTaskTypes,
  tenthsPerHour,
} from './forms';
import { nearestInMsp } from './nearest';
import { taskTimeOf } from './task-time';
import type { Uids } from './uids';

/** Where a task stands in the outline. */
interface Place {
  /**
   * Position in the outline, counted from 1 over summaries and activities alike.
   */
  id: number;
  number: string;
  level: number;
}

/** Writes a task for each row of the outline, pausing before each. Microsoft Project insists on the order of the elements. */
export function* writeTasks(
  writer: XmlWriter,
  schedule: Schedule,
  rows: readonly OutlineRow[],
  uids: Uids,
): Generator<void> {
  // Grouped once by successor, as a link is written inside the task that it leads to.
  const predecessors = groupedBy(schedule.relationships, ({ successorId }) => successorId);
  // Microsoft Project would take planned dates for a baseline that somebody has set.
  const hasBaseline = !hasOnlyPlannedDates(schedule);
  const baselines = numberedBaselines(schedule);
  // Does nothing where the activity has no agreed dates. Without a budget both work and cost
  // become null, but a budget of 0 is still written as a figure.
  const writeBaseline = (number: number, agreed: Agreed | null) => {
    if (!agreed) return;
    const { start, finish, budget: { work, cost } = {} } = agreed;
    writer.group('Baseline', {
      Number: number,
      Start: formatMspDate(start),
      Finish: formatMspDate(finish),
      Work: work === undefined ? null : formatMspDuration(work),
      Cost: cost === undefined ? null : formatMspCost(cost),
    });
  };

  // Holds one running number per outline depth and lives across rows, so the rows must come in
  // outline order.
  const counters: number[] = [];
  for (const [index, row] of rows.entries()) {
    yield;
    // Raises the number at the row's own depth and cuts off the deeper ones, so that the next
    // branch starts at 1 again. After 1.2.3, a row of depth 1 turns [1, 2, 3] into [1, 3], which
    // gives number 1.3 and level 2.
    counters.splice(row.depth, counters.length, (counters[row.depth] ?? 0) + 1);
    const place: Place = { id: index + 1, number: counters.join('.'), level: row.depth + 1 };
    if (row.kind === 'wbs') {
      const { name, code } = byId(schedule.wbs).get(row.id)!;
      writer.group('Task', {
        UID: uids.summaries.get(row.id),
        ID: place.id,
        Name: name,
        Active: 1,
        Manual: 0,
        Type: 1,
        IsNull: 0,
        WBS: code || place.number,
        OutlineNumber: place.number,
        OutlineLevel: place.level,
        Priority: 500,
        Start: formatMspDate(row.start),
        Finish: formatMspDate(row.finish),
        Summary: 1,
      });
      // Summaries end here, without links or baselines.
      continue;
    }
    const { activity } = row;
    writer.group('Task', taskElements(schedule, activity, place, uids), () => {
      for (const { predecessorId, type, lagHours, elapsedLag } of predecessors.get(activity.id) ?? []) {
        // A link is left out when its predecessor has no UID, as PredecessorUID would then have
        // nothing to point at.
        if (!uids.tasks.has(predecessorId)) continue;
        writer.group('PredecessorLink', {
          PredecessorUID: uids.tasks.get(predecessorId),
          Type: encoded(mspLinkTypes, type),
          CrossProject: 0,
          LinkLag: inTenths(lagHours),
          LagFormat: durationFormatOf(elapsedLag),
        });
      }
      // Number 0 is the baseline in force. The stored ones follow from 1 upwards, so the two never
      // share a number.
      if (hasBaseline) writeBaseline(0, agreedInForce(activity));
      for (const [number, baseline] of baselines) writeBaseline(number, agreedOn(baseline, activity));
    });
  }
}

function taskElements(schedule: Schedule, activity: Activity, place: Place, uids: Uids) {
  const { elapsed, estimated } = activity;
  const physicalPercent = physicalPercentOf(activity);
  // Type and constraint are taken from here and not from the activity, which may hold kinds that
  // Microsoft Project lacks.
  const { durationType, constraint } = nearestInMsp(activity);
  const isManual = activity.taskMode === 'manual';
  const { hours, left, stop, resume } = taskTimeOf(schedule, activity);
  const start = formatMspDate(activity.start);
  const finish = formatMspDate(activity.finish);
  const duration = formatMspDuration(hours);
  // The order of these keys is the order of the elements, so a new one has to go in its proper
  // place. Actual duration is what remains of the whole: 40 hours with 10 left give 30. A priority
  // of 0 is kept, as only a missing one becomes 500. Progress of 99.6 rounds to 100 but is held at
  // 99 until the status is complete.
  return {
    UID: uids.tasks.get(activity.id),
    ID: place.id,
    Name: activity.name,
    Active: formatMspFlag(!activity.inactive),
    Manual: formatMspFlag(isManual),
    Type: encoded(mspTaskTypes, durationType),
    IsNull: 0,
    WBS: place.number,
    OutlineNumber: place.number,
    OutlineLevel: place.level,
    Priority: activity.priority ?? 500,
    Start: start,
    Finish: finish,
    Duration: duration,
    ManualStart: isManual ? start : null,
    ManualFinish: isManual ? finish : null,
    ManualDuration: isManual ? duration : null,
    DurationFormat: durationFormatOf(elapsed, estimated),
    Stop: formatMspDate(stop),
    Resume: formatMspDate(resume),
    EffortDriven: formatMspFlag(activity.effortDriven),
    Estimated: formatMspFlag(estimated),
    Milestone: formatMspFlag(isMilestone(activity) || activity.markedMilestone),
    Summary: 0,
    Critical: formatMspFlag(activity.critical),
    EarlyStart: start,
    EarlyFinish: finish,
    LateStart: formatMspDate(activity.lateStart),
    LateFinish: formatMspDate(activity.lateFinish),
    FreeSlack: inTenths(activity.freeFloatHours),
    TotalSlack: inTenths(activity.totalFloatHours),
    // At 100 % a task counts as complete, so rounding must not take it there.
    PercentComplete: Math.min(Math.round(activity.percentComplete), activity.status === 'complete' ? 100 : 99),
    ActualStart: formatMspDate(activity.actualStart),
    ActualFinish: formatMspDate(activity.actualFinish),
    ActualDuration: formatMspDuration(hours - left),
    RemainingDuration: formatMspDuration(left),
    ConstraintType: constraint ? encoded(mspConstraintTypes, constraint.type) : 0,
    CalendarUID: uids.calendars.get(calendarIdAmongAll(schedule, activity) ?? '') ?? -1,
    ConstraintDate: formatMspDate(constraint?.date),
    Deadline: formatMspDate(activity.deadline),
    Notes: activity.notes,
    HideBar: formatMspFlag(activity.hideBar),
    PhysicalPercentComplete: physicalPercent === undefined ? null : Math.round(physicalPercent),
  };
}

/**
 * Null and undefined both give null, while 0 stays 0, so no slack and unknown slack remain
 * distinct.
 */
function inTenths(hours: number | null | undefined): number | null {
  return hours == null ? null : Math.round(hours * tenthsPerHour);
}

/** The stored baselines that are named as those of Microsoft Project, "Baseline 1" to "Baseline 10", in that order. */
function numberedBaselines({ baselines = [] }: Schedule): [number, StoredBaseline][] {
  // "baseline  3" gives 3. A name of another form gives NaN, and of two baselines with the same
  // number the later one wins.
  const numbered = new Map(baselines.map((one) => [Number(/^baseline +(\d\d?)$/i.exec(one.name.trim())?.[1]), one]));
  // Drops NaN too, as it fails both comparisons, and 0, which is kept for the baseline in force.
  // The sort is by number, so 10 comes after 2.
  return [...numbered].filter(([number]) => number >= 1 && number <= 10).sort(([a], [b]) => a - b);
}
