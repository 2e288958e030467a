/*
 * Turns a schedule and the warnings of its run into a log of titled sections, and that log into
 * plain text. `buildScheduleLog` first narrows the schedule to what counts, then hands it to one
 * helper for each topic; these return lines and change nothing. `buildLoopLog` gives the same
 * shape for a run that found loops instead of dates. Lines on an activity carry its key beside the
 * text, while `formatScheduleLog` prints the text alone.
 */
import { counted } from '../../basics/texts';
import { dayInFilesAndReports, type Time } from '../../basics/time';
import { activityKey } from '../merged-projects/members';
import {
  type Activity,
  type ActivityType,
  type Constraint,
  isScheduledByHand,
  isSummaryLike,
} from '../schedule/activity';
import { findLinkEnds, type LinkEnds } from '../schedule/activity-places';
import { countedSchedule } from '../schedule/counted';
import { dayHours, hoursAsDays, projectHoursPerDay, scheduleOptionsOf } from '../schedule/lookups';
import { ownDataDate } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import { earliestStart, latestFinish } from '../schedule/span';
import { strayDates } from '../schedule/stray-dates';
import type { LogicLoopError } from './logic-loops';

export interface ScheduleLog {
  at: Time;
  sections: LogSection[];
}

export interface LogSection {
  /**
   * For most sections the number of lines is part of the title, as in "Constraints (1)", so a
   * search for a section has to match the start of it.
   */
  title: string;
  lines: LogLine[];
}

interface LogLine {
  /** The activity that the line is about, by its `activityKey`: several open projects may share an Activity ID. */
  activity?: string;
  /**
   * Without the indent, which `formatScheduleLog` adds.
   */
  text: string;
}

/** "05-Mar-24"; a dash for a missing time. */
function logDate(time: Time | null | undefined): string {
  return dayInFilesAndReports(time) || '—';
}

/**
 * Unlike `logDate`, this leaves no dash for a missing time: "finished" stays "finished".
 */
function dated(text: string, time: Time | null): string {
  return time === null ? text : `${text} ${logDate(time)}`;
}

/** What a planner has to know of a scheduling run: how it was made, its figures and the activities to look at. */
export function buildScheduleLog(
  scheduled: Schedule,
  warnings: readonly string[] = [],
  now: Time = Date.now(),
  overloaded: readonly Activity[] = [],
): ScheduleLog {
  // From here on only the narrowed schedule may be used: `ends` holds positions in its
  // `activities`, which would point at other activities in the list that was passed in.
  const schedule = countedSchedule(scheduled);
  // Serves the statistics and the sections that go through activities one by one. The link
  // sections need the full list with its positions and leave out summaries themselves.
  const activities = schedule.activities.filter((activity) => !isSummaryLike(activity));
  const ends = findLinkEnds(schedule.activities, schedule.relationships);
  // Worked out ahead because this section is shown only if it has lines, as is the one on
  // overloads. The others stay with a count of 0, which tells that nothing was found.
  const stray = strayDateLines(schedule);
  return {
    at: now,
    sections: [
      { title: 'Scheduling options', lines: optionLines(schedule) },
      { title: 'Statistics', lines: statisticLines(schedule, activities) },
      ...(stray.length > 0 ? [listed('Dates decades away from all others', stray)] : []),
      listed('Out-of-sequence activities', outOfSequenceLines(schedule, ends)),
      ...openEndSections(schedule, ends),
      listed('Constraints', constraintLines(schedule, activities)),
      listed('Actual dates after the data date', earlyActualLines(schedule, activities)),
      listed('Suspended activities', suspensionLines(schedule, activities)),
      ...(overloaded.length > 0 ? [listed('Overloaded after levelling', overloadLines(schedule, overloaded))] : []),
      listed('Other warnings', otherWarnings(warnings)),
    ],
  };
}

/** The log of a run that failed at loops in the logic: the activities on each, in the order of its links. */
export function buildLoopLog(schedule: Schedule, loops: LogicLoopError['loops'], now: Time = Date.now()): ScheduleLog {
  const sections = loops.map((loop, place) =>
    listed(
      loops.length === 1 ? 'Logic loop' : `Logic loop ${place + 1}`,
      loop.map((activity, i) => {
        // The remainder closes the loop: of three activities, the last has i = 2, and (2 + 1) % 3
        // = 0 leads back to the first. A loop of one activity names itself.
        const next = loop[(i + 1) % loop.length];
        return lineOn(schedule, activity, `${activity.code} ${activity.name}: predecessor of ${next.code}`);
      }),
    ),
  );
  return { at: now, sections };
}

/** The log as the text of a file. */
export function formatScheduleLog(schedule: Schedule, log: ScheduleLog): string {
  // The ISO text is in UTC on any machine; its first 16 characters reach to the minute, so
  // "2026-03-09T10:30" becomes "2026-03-09 10:30".
  const generated = new Date(log.at).toISOString().slice(0, 16).replace('T', ' ');
  const lines = [`Schedule log – ${schedule.projectCode} ${schedule.projectName}`, `Generated ${generated} UTC`, ''];
  for (const section of log.sections) {
    lines.push(section.title, '-'.repeat(section.title.length));
    if (section.lines.length === 0) lines.push('  none');
    for (const { text } of section.lines) lines.push(`  ${text}`);
    lines.push('');
  }
  // The empty line after the last section makes the text end with a line break.
  return lines.join('\r\n');
}

function lineOn(schedule: Schedule, activity: Activity, text: string): LogLine {
  return { activity: activityKey(schedule, activity), text };
}

function listed(title: string, lines: LogLine[]): LogSection {
  // Counts lines, not activities: a successor that started ahead of two predecessors is counted
  // twice.
  return { title: `${title} (${lines.length})`, lines };
}

function daysText(hours: number, hoursPerDay: number): string {
  return `${hoursAsDays(hours, hoursPerDay, 1)}d`;
}

function optionLines(schedule: Schedule): LogLine[] {
  const options = scheduleOptionsOf(schedule);
  const spaced = (value: string) => value.replaceAll('-', ' ');
  const yesNo = (value: boolean) => (value ? 'yes' : 'no');
  const mustFinish = schedule.mustFinishBy ? `; must finish by ${logDate(schedule.mustFinishBy)}` : '';
  // The limit holds for the whole project, so it is put in days by the project's hours per day: 8
  // hours at 8 a day give "1d". Float of a single activity goes by that activity's own day.
  const most = daysText(options.criticalFloatHours, projectHoursPerDay(schedule));
  const critical = options.criticalBy === 'float' ? `total float ≤ ${most}` : 'longest path';
  return [
    { text: `Data date ${logDate(schedule.dataDate)}${mustFinish}` },
    {
      text: `Out-of-sequence progress: ${spaced(options.outOfSequence)}; total float: ${options.floatType} float; critical: ${critical}`,
    },
    {
      text: `SS lag from ${spaced(options.ssLagFrom)}; open ends critical: ${yesNo(options.openEndsCritical)}; level when scheduling: ${yesNo(options.levelWhenScheduling)}; expected finish: ${options.useExpectedFinish ? 'used' : 'ignored'}`,
    },
  ];
}

function statisticLines(schedule: Schedule, activities: readonly Activity[]): LogLine[] {
  // Summaries are already gone from `activities`, while the relationships are counted over the
  // whole narrowed schedule, links to summaries included.
  const count = (test: (activity: Activity) => boolean) => activities.filter(test).length;
  const notStarted = count((a) => a.status === 'not-started');
  const inProgress = count((a) => a.status === 'in-progress');
  const completed = count((a) => a.status === 'complete');
  // A float that is not known counts as 0 and so not as negative.
  const negative = count((a) => (a.totalFloatHours ?? 0) < 0);
  return [
    {
      text: `${counted(activities.length, 'activity')}: ${notStarted} not started, ${inProgress} in progress, ${completed} completed; ${counted(schedule.relationships.length, 'relationship')}`,
    },
    { text: `Project start ${logDate(earliestStart(activities))}, finish ${logDate(latestFinish(activities))}` },
    {
      text: `${count((a) => a.critical)} critical, ${count((a) => a.longestPath === true)} on the longest path, ${negative} with negative float`,
    },
  ];
}

function strayDateLines(schedule: Schedule): LogLine[] {
  return strayDates(schedule).map(({ activity, label, date }) => {
    const text = `${label} ${dayInFilesAndReports(date)}`;
    // A stray date that comes without an activity gets a line without a key.
    return activity ? lineOn(schedule, activity, `${activity.code} ${activity.name}: ${text}`) : { text };
  });
}

function outOfSequenceLines(schedule: Schedule, ends: LinkEnds): LogLine[] {
  const { activities, relationships } = schedule;
  const lines: LogLine[] = [];
  // Goes by index because `ends.from` and `ends.to` run parallel to the relationships. A negative
  // position means that this end was not found, so the link is passed over.
  for (let r = 0; r < relationships.length; r++) {
    if (relationships[r].type !== 'FS' || ends.from[r] < 0 || ends.to[r] < 0) continue;
    const successor = activities[ends.to[r]];
    if (successor.actualStart === null || successor.status === 'not-started') continue;
    const predecessor = activities[ends.from[r]];
    const isComplete = predecessor.status === 'complete';
    // A finish at the very moment of the successor's start is still in sequence. A complete
    // predecessor without an actual finish counts as finished at 0, that is in 1970, and is not
    // reported for a later start.
    if (isComplete && (predecessor.actualFinish ?? 0) <= successor.actualStart) continue;
    if (isSummaryLike(predecessor) || isSummaryLike(successor)) continue;
    // Only a complete predecessor has a finish to name; for others the line ends in "finished".
    const finished = dated('finished', isComplete ? predecessor.actualFinish : null);
    const text = `${successor.code} started ${logDate(successor.actualStart)} before predecessor ${predecessor.code} ${finished}`;
    lines.push(lineOn(schedule, successor, text));
  }
  return lines;
}

function openEndSections(schedule: Schedule, ends: LinkEnds): LogSection[] {
  const { activities } = schedule;
  // Marks each position at which a link of whatever type ends, then keeps the activities without a
  // mark. The filter must go over the full list, since a shorter one would no longer match the
  // marks.
  const openAt = (linked: Int32Array, milestone: ActivityType) => {
    const closed = new Uint8Array(activities.length);
    for (const position of linked) if (position >= 0) closed[position] = 1;
    return activities.filter(
      (activity, position) =>
        !closed[position] && activity.status !== 'complete' && activity.type !== milestone && !isSummaryLike(activity),
    );
  };
  const lines = (open: Activity[], problem: string): LogLine[] =>
    open.map((activity) => lineOn(schedule, activity, `${activity.code} ${activity.name}: ${problem}`));
  // A start milestone may open the network and a finish milestone may close it, so each is excused
  // at that one end only.
  return [
    listed('Activities without predecessors', lines(openAt(ends.to, 'milestone'), 'no predecessor')),
    listed('Activities without successors', lines(openAt(ends.from, 'finish-milestone'), 'no successor')),
  ];
}

function constraintLines(schedule: Schedule, activities: readonly Activity[]): LogLine[] {
  return activities.flatMap((activity) => {
    const { code, name, start, finish, constraint, secondaryConstraint, deadline, totalFloatHours } = activity;
    const bounds = [
      ...(isScheduledByHand(activity) ? [`manually scheduled ${logDate(start)} to ${logDate(finish)}`] : []),
      ...(constraint ? [constraintText(constraint)] : []),
      ...(secondaryConstraint ? [`${constraintText(secondaryConstraint)} (secondary)`] : []),
      ...(deadline == null ? [] : [`deadline ${logDate(deadline)}`]),
    ];
    // Negative float alone earns no line; it is only added to a constraint, deadline or manual
    // dates that may explain it.
    if (bounds.length === 0) return [];
    const isLate = totalFloatHours !== null && totalFloatHours < 0;
    const float = isLate ? ` · total float ${daysText(totalFloatHours, dayHours(schedule, activity))}` : '';
    return [lineOn(schedule, activity, `${code} ${name}: ${bounds.join('; ')}${float}`)];
  });
}

function constraintText({ type, date }: Constraint): string {
  // This type works without a date, so a missing one is no gap to point out.
  if (type === 'as-late-as-possible') return type;
  return date === null ? `${type} without a date` : dated(type, date);
}

function earlyActualLines(schedule: Schedule, activities: readonly Activity[]): LogLine[] {
  return activities.flatMap((activity) => {
    const { code, actualStart, actualFinish } = activity;
    // Asked for by activity rather than read from the schedule, as open projects may each have
    // their own data date.
    const dataDate = ownDataDate(schedule, activity);
    if (dataDate === null) return [];
    // One line for each activity, and a late finish goes before a late start: if both are after
    // the data date, only the finish is named. A time equal to the data date is not late.
    const isLateFinish = actualFinish !== null && actualFinish > dataDate;
    if (!isLateFinish && (actualStart === null || actualStart <= dataDate)) return [];
    const actual = isLateFinish ? `finish ${logDate(actualFinish)}` : `start ${logDate(actualStart)}`;
    return [lineOn(schedule, activity, `${code}: actual ${actual} is after the data date ${logDate(dataDate)}`)];
  });
}

function suspensionLines(schedule: Schedule, activities: readonly Activity[]): LogLine[] {
  return activities.flatMap((activity) => {
    const { code, suspendDate, resumeDate } = activity;
    // The loose comparison covers both null and undefined. A set `suspendDate` is enough for a
    // line, even where the work has resumed since.
    if (suspendDate == null) return [];
    const resumes = resumeDate == null ? 'no resume date' : `resumes ${logDate(resumeDate)}`;
    return [lineOn(schedule, activity, `${code}: suspended ${logDate(suspendDate)}, ${resumes}`)];
  });
}

function overloadLines(schedule: Schedule, overloaded: readonly Activity[]): LogLine[] {
  return overloaded.map((activity) =>
    lineOn(schedule, activity, `${activity.code} ${activity.name}: asks for more than there is`),
  );
}

/** The warnings without the open ends, which have sections of their own. */
function otherWarnings(warnings: readonly string[]): LogLine[] {
  // Relies on the wording of the warnings: only those that end in ": no predecessor" or ": no
  // successor" are dropped. "E: level-of-effort has no predecessor and successor to span" stays.
  // Should that wording change, open ends would be listed twice.
  return warnings.filter((text) => !/: no (predecessor|successor)$/.test(text)).map((text) => ({ text }));
}
