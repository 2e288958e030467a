/*
 * Writes a schedule as an MSPDI document in one pass: project settings, calendars, tasks,
 * resources, then assignments. The unique ids are settled before the first element, and the
 * sections use the same set, so that their references to each other match. The text gathers in one
 * writer, which is emptied into a callback from time to time, so a caller can show progress or
 * pause between steps. The plain function runs the same steps to their end and joins the parts.
 */
import { roundTo } from '../../basics/numbers';
import { resultOf, type Steps } from '../../basics/steps';
import { dayMs, formatClockTime, type Time, utcDayStart } from '../../basics/time';
import type { Span, WorkCalendar } from '../../core/calendar/calendar';
import type { Activity } from '../../core/schedule/activity';
import { byId, projectHoursPerDay } from '../../core/schedule/lookups';
import { buildOutlineRows } from '../../core/schedule/outline';
import { statusDateOf } from '../../core/schedule/own-project';
import { type Assignment, hasLeft } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { earliestStart, latestFinish } from '../../core/schedule/span';
import { unitsOver } from '../../core/schedule/work-units';
import { decimalText, encoded } from '../values';
import { XmlWriter } from '../xml';
import {
  formatMspCost,
  formatMspDate,
  formatMspDuration,
  formatMspFlag,
  formatMspQuantity,
  mspAccruals,
} from './forms';
import { splitWorkOf, writePeriods } from './splits';
import { taskTimeOf } from './task-time';
import { assignUids, type Uids } from './uids';
import { writeTasks } from './write-tasks';

/** Tasks or assignments that are written in one step: some hundredths of a second. */
const recordsPerStep = 500;

/** A schedule as a text that Microsoft Project opens as a new project. */
export function writeMspXml(schedule: Schedule): string {
  const parts: string[] = [];
  resultOf(writeMspXmlInSteps(schedule, (part) => parts.push(part)));
  return parts.join('');
}

/**
 * The same in short steps, each of which hands on the next part of the text. The result are the unique ids that the tasks have
 * there, by the ids of the activities.
 */
export function* writeMspXmlInSteps(
  schedule: Schedule,
  onPart: (text: string) => void,
  given?: Uids,
): Steps<Uids['tasks']> {
  const { projectName, dataDate, calendars } = schedule;
  const rows = buildOutlineRows(schedule, 'current');
  // Ids that are handed in are used as they are, so they have to cover the records of this
  // schedule.
  const uids = given ?? assignUids(schedule, rows);
  const work = schedule.activities.filter(({ type }) => type !== 'wbs-summary');
  const start = earliestStart(work);
  const finish = latestFinish(work);
  // A day of 8 hours gives 480 minutes, and so 2400 for the week of five days below.
  const minutesPerDay = projectHoursPerDay(schedule) * 60;

  const writer = new XmlWriter();
  // Counts on through tasks and assignments, as both runs of inSteps share it; that makes the
  // progress one rising share of the whole.
  let written = 0;
  function* inSteps(records: Generator<void>): Steps {
    for (const _ of records) {
      // Text of a last, incomplete batch stays in the writer and goes out with the next part.
      if (++written % recordsPerStep > 0) continue;
      onPart(writer.takeText());
      // Capped because writeAssignments also yields for split tasks that have no assignment
      // telling their pauses, which the divisor does not count.
      yield Math.min(1, written / (rows.length + schedule.assignments.length));
    }
  }

  // The root is opened by hand and closed by hand at the end, as parts are handed on while it is
  // still open.
  writer.out.push(
    '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>',
    '<Project xmlns="http://schemas.microsoft.com/project">',
  );
  // Dates that the schedule sets come before those worked out from its activities. The calendar
  // falls back to 1, which assignUids gives to the first one.
  writer.els({
    SaveVersion: 14,
    Name: `${schedule.projectCode}.xml`,
    Title: projectName,
    ScheduleFromStart: formatMspFlag(schedule.scheduleFrom !== 'finish'),
    StartDate: formatMspDate(schedule.plannedStart ?? start ?? dataDate),
    FinishDate: formatMspDate(schedule.mustFinishBy ?? finish),
    CurrencyCode: mspCurrencyCode(schedule),
    CalendarUID: calendars.length > 0 ? (uids.calendars.get(schedule.defaultCalendarId ?? '') ?? 1) : null,
    MinutesPerDay: Math.round(minutesPerDay),
    MinutesPerWeek: Math.round(minutesPerDay * 5),
    DaysPerMonth: 20,
    StatusDate: formatMspDate(statusDateOf(schedule)),
    CurrentDate: formatMspDate(dataDate),
    NewTasksAreManual: formatMspFlag(schedule.newTaskMode === 'manual'),
  });
  writer.group('Calendars', {}, () => {
    for (const calendar of calendars) writeMspCalendar(writer, calendar, uids.calendars);
  });
  // Opened and closed separately because a generator cannot yield from inside the callback of
  // group.
  writer.open('Tasks');
  // Stands for the project as a whole. Its UID 0 stays clear of the others, since allocateUids
  // starts above 0, and TaskReader leaves it out again.
  writer.group('Task', {
    UID: 0,
    ID: 0,
    Name: projectName,
    Type: 1,
    IsNull: 0,
    OutlineNumber: 0,
    OutlineLevel: 0,
    Start: formatMspDate(start),
    Finish: formatMspDate(finish),
    Summary: 1,
  });
  yield* inSteps(writeTasks(writer, schedule, rows, uids));
  writer.close('Tasks');
  writer.group('Resources', {}, () => writeResources(writer, schedule, uids));
  writer.open('Assignments');
  yield* inSteps(writeAssignments(writer, schedule, uids));
  writer.close('Assignments');
  writer.out.push('</Project>');
  // Hands on whatever was written since the last full batch; without it the end of the document
  // would be lost.
  onPart(writer.takeText());
  return uids.tasks;
}

/** The format requires a code of three letters, while other sources may name a currency as they like, or none. */
function mspCurrencyCode({ currencyCode = '' }: Schedule): string {
  // So eur becomes EUR, while a symbol, a longer name or an empty code becomes USD.
  return /^[a-z]{3}$/i.test(currencyCode) ? currencyCode.toUpperCase() : 'USD';
}

function writeMspCalendar(writer: XmlWriter, calendar: WorkCalendar, calendarUids: Uids['calendars']): void {
  const clock = (hour: number) => `${formatClockTime(Math.min(hour, 24))}:00`;
  // Without spans the day is marked as not working and gets no times. With a period it is an
  // exception for those dates rather than a day of the week.
  const writeDay = (dayType: number, spans: readonly Span[] | null, period?: [first: Time, last: Time]) =>
    writer.group('WeekDay', { DayType: dayType, DayWorking: formatMspFlag(spans !== null) }, () => {
      if (period) {
        // The period holds the starts of its first and last day, so the end moves to 23:59 of the
        // last one. A single holiday thus runs from 0:00 to 23:59 of the same day.
        const lastMinute = period[1] + dayMs - 60_000;
        writer.group('TimePeriod', { FromDate: formatMspDate(period[0]), ToDate: formatMspDate(lastMinute) });
      }
      if (!spans) return;
      writer.group('WorkingTimes', {}, () => {
        for (const [from, to] of spans) writer.group('WorkingTime', { FromTime: clock(from), ToTime: clock(to) });
      });
    });

  const head = { UID: calendarUids.get(calendar.id), Name: calendar.name, IsBaseCalendar: 1, BaseCalendarUID: -1 };
  writer.group('Calendar', head, () =>
    writer.group('WeekDays', {}, () => {
      // Days of the week are numbered from 1 in the file, one more than their index here; 0 is
      // left for the dated exceptions that follow.
      for (const [day, spans] of calendar.week.entries()) writeDay(day + 1, spans.length > 0 ? spans : null);
      for (const run of holidayRuns(calendar)) writeDay(0, null, run);
      for (const { date, spans } of calendar.workdays ?? []) writeDay(0, spans, [utcDayStart(date), utcDayStart(date)]);
    }),
  );
}

/** The first and the last day of each row of holidays. */
function holidayRuns({ holidays }: WorkCalendar): [first: Time, last: Time][] {
  const runs: [Time, Time][] = [];
  for (const day of holidays.map(utcDayStart).sort((a, b) => a - b)) {
    const run = runs.at(-1);
    // Holidays on the 3rd, 4th, 5th and 8th give two runs, 3 to 5 and 8 to 8. A date listed twice
    // has a difference of 0 and leaves its run as it is. This relies on the sorting above.
    if (run && day - run[1] <= dayMs) run[1] = day;
    else runs.push([day, day]);
  }
  return runs;
}

const amount = (value: number) => decimalText(value, 6);

/** The formats in which Microsoft Project shows a rate. */
const perHour = 2;
const perMaterialUnit = 8;

function writeResources(writer: XmlWriter, { resources }: Schedule, uids: Uids): void {
  // An unnamed entry with UID 0 comes first, so the numbering of the real resources starts at 1.
  writer.group('Resource', { UID: 0, ID: 0, Type: 1, IsNull: 0 });
  for (const [index, resource] of resources.entries()) {
    // Materials have a unit label and a price per piece but no maximum units; for the others a
    // missing maximum counts as 1.
    const isMaterial = resource.type === 'material';
    writer.group('Resource', {
      UID: uids.resources.get(resource.id),
      ID: index + 1,
      Name: resource.name,
      Type: isMaterial ? 0 : 1,
      IsNull: 0,
      Initials: resource.code,
      MaterialLabel: isMaterial ? resource.unit : null,
      Group: resource.group,
      EmailAddress: resource.email,
      MaxUnits: isMaterial ? null : amount(resource.maxUnitsPerHour ?? 1),
      AccrueAt: encoded(mspAccruals, resource.accrueAt) ?? 3,
      StandardRate: amount(resource.pricePerUnit),
      StandardRateFormat: isMaterial ? perMaterialUnit : perHour,
      OvertimeRate: amount(resource.overtimeRate ?? 0),
      OvertimeRateFormat: perHour,
      CostPerUse: formatMspCost(resource.costPerUse ?? 0),
      CalendarUID: uids.calendars.get(resource.calendarId ?? ''),
    });
  }
}

/** What stands for the resource of a task without any, and for work that is not spread evenly. */
const noResource = -65535;
const contoured = 8;

/** Pauses before each assignment. Those of split tasks tell the periods of their work. */
function* writeAssignments(writer: XmlWriter, schedule: Schedule, uids: Uids): Generator<void> {
  const { assignments, activities, resources } = schedule;
  const isSplitTold = new Set<string>();
  let written = 0;
  for (const assignment of assignments) {
    // Comes before the checks, so that skipped assignments count towards the progress as well.
    yield;
    const { activityId, resourceId, units, actualQty, remainingQty, actualCost, remainingCost } = assignment;
    const activity = byId(activities).get(activityId);
    // Leaves out assignments whose activity or resource is not written, as their references would
    // lead nowhere.
    if (!activity || activity.type === 'wbs-summary' || !uids.resources.has(resourceId)) continue;
    const whole = wholeWork(activity, assignment);
    // A material is used up by the piece, however long that takes.
    const isMaterial = byId(resources).get(resourceId)?.type === 'material';
    const formatWork = isMaterial ? formatMspQuantity : formatMspDuration;
    // Only work that is left can be laid around pauses. If no assignment of a split task has any,
    // the second loop tells its pauses.
    const split = remainingQty > 0 ? splitWorkOf(schedule, activity) : null;
    if (split) isSplitTold.add(activityId);
    const elements = {
      UID: ++written,
      TaskUID: uids.tasks.get(activityId),
      ResourceUID: uids.resources.get(resourceId),
      ActualCost: formatMspCost(actualCost),
      ActualWork: formatWork(actualQty),
      Cost: formatMspCost(actualCost + remainingCost),
      Finish: formatMspDate(activity.finish),
      FixedMaterial: isMaterial ? 1 : null,
      RemainingCost: formatMspCost(remainingCost),
      RemainingWork: formatWork(remainingQty),
      Start: formatMspDate(activity.start),
      Units: amount(isMaterial ? whole : (units ?? unitsInMsp(schedule, activity, assignment))),
      Work: formatWork(whole),
      WorkContour: split && contoured,
    };
    // The elements have already raised the counter, so the periods carry the UID of their own
    // assignment.
    writer.group('Assignment', elements, () => split && writePeriods(writer, written, split, remainingQty));
  }
  // Split tasks whose pauses no assignment has told get one without a resource, just to carry the
  // periods. Otherwise interruptedWorkOf would find nothing to restore the splits from.
  for (const activity of activities) {
    const isUntold = activity.splits && uids.tasks.has(activity.id) && !isSplitTold.has(activity.id);
    const split = isUntold && splitWorkOf(schedule, activity);
    if (!split) continue;
    yield;
    const elements = {
      UID: ++written,
      TaskUID: uids.tasks.get(activity.id),
      ResourceUID: noResource,
      Finish: formatMspDate(activity.finish),
      Start: formatMspDate(activity.start),
      Units: 1,
      WorkContour: contoured,
    };
    // With the hours of the task itself as the quantity left, each working period gets exactly its
    // own working hours.
    writer.group('Assignment', elements, () => writePeriods(writer, written, split, split.hours));
  }
}

/** The share of its time in Microsoft Project that somebody works on a task. */
function unitsInMsp(schedule: Schedule, activity: Activity, assignment: Assignment): number {
  // Measured against the hours that the task is written with, so that work, units and duration are
  // based on the same figure. Without any budget the share is 1.
  const { hours } = taskTimeOf(schedule, activity);
  const budgetQty = activity.status === 'not-started' ? wholeWork(activity, assignment) : assignment.budgetQty;
  return budgetQty > 0 ? roundTo(unitsOver({ ...assignment, budgetQty }, hours), 2) : 1;
}

/** What somebody does on a task in all. */
function wholeWork({ status }: Activity, assignment: Assignment): number {
  // For work not begun with a budget of 40 and 30 remaining, this gives 30; with nothing remaining
  // it gives the 40. Once work has begun, the budget is taken, unless the resource has left.
  const { budgetQty, actualQty, remainingQty } = assignment;
  // Microsoft Project gives back the rest of their work to those who have left it.
  if (hasLeft(assignment)) return actualQty;
  // Like the task itself, work that has not begun is what remains.
  return status === 'not-started' && remainingQty > 0 ? actualQty + remainingQty : budgetQty;
}
