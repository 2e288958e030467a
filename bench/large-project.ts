/*
 * Builds an artificial schedule from nothing but a number of activities. Activities are laid out
 * by index, 100 to a level and 20 levels to a tower, so a neighbour in the network is found by
 * subtracting from the index. A first scheduling run gives the plan its dates, withProgress turns
 * the earliest part into work done, and a second run schedules the rest from the new data date.
 */
import { randomNumbers } from '../src/basics/random-numbers.fixture';
import { dayMs } from '../src/basics/time';
import { standardCalendar, twentyFourHourCalendar, type WorkCalendar } from '../src/core/calendar/calendar';
import { scheduleProject } from '../src/core/engine/schedule-project';
import { type Activity, makeActivity, type Relationship, type RelationshipType } from '../src/core/schedule/activity';
import type { Schedule, WbsNode } from '../src/core/schedule/schedule';

const trades = ['Survey', 'Formwork', 'Rebar', 'Pour', 'Cure', 'Masonry', 'Ducts', 'Cables', 'Plaster', 'Paint'];
const projectStart = Date.UTC(2026, 0, 5, 8);

/**
 * A made-up project of any size: towers of levels in which trades follow each other, with two links an activity,
 * five calendars, lags, constraints and a third of the activities started or finished.
 */
export function makeLargeProject(activityCount: number): Schedule {
  // Every draw comes from this one sequence, so a call of random() that is added, dropped or moved
  // shifts the values drawn after it.
  const random = randomNumbers(42);
  const calendars = makeCalendars();
  const activities: Activity[] = [];
  const wbs: WbsNode[] = [];
  const relationships: Relationship[] = [];
  const perLevel = 100;
  const levelsPerTower = 20;
  const link = (predecessor: number, successor: number, type: RelationshipType, lagHours: number) => {
    const id = String(900_000 + relationships.length);
    relationships.push({
      id,
      predecessorId: activityId(predecessor),
      successorId: activityId(successor),
      type,
      lagHours,
    });
  };

  for (let i = 0; i < activityCount; i++) {
    const level = Math.floor(i / perLevel);
    const tower = Math.floor(level / levelsPerTower);
    const inLevel = i % perLevel;
    // A tower's node goes in before its first level, so the last entry of wbs is the level being
    // filled. Activity 2,000 adds T2 and then T2.1, named Level 21.
    if (inLevel === 0) {
      if (level % levelsPerTower === 0) wbs.push(wbsNode(`T${tower + 1}`, null, `Tower ${tower + 1}`, tower));
      wbs.push(wbsNode(`T${tower + 1}.${(level % levelsPerTower) + 1}`, `T${tower + 1}`, `Level ${level + 1}`, level));
    }
    const hours = 8 * (1 + Math.floor(random() * 10));
    const trade = trades[inLevel % trades.length];
    // The product of two draws favours the front of the calendar list: 0.5 × 0.5 × 5 = 1.25 picks
    // the second.
    activities.push(
      makeActivity({
        id: activityId(i),
        code: `A${10_000 + i * 10}`,
        name: `${trade} level ${level + 1} zone ${Math.floor(inLevel / trades.length) + 1}`,
        wbsId: wbs[wbs.length - 1].id,
        originalDurationHours: hours,
        remainingDurationHours: hours,
        calendarId: calendars[Math.floor(random() * random() * calendars.length)].id,
        constraint:
          random() < 0.01
            ? { type: 'start-on-or-after', date: projectStart + Math.floor(random() * 300) * dayMs }
            : null,
      }),
    );
    // The trade before in the same zone, and the same trade one level below.
    if (inLevel % trades.length > 0) link(i - 1, i, 'FS', random() < 0.1 ? 16 : 0);
    else if (inLevel >= trades.length) link(i - trades.length, i, 'SS', 24);
    // A full tower gets 99 links within each of its 20 levels and 100 between neighbouring levels,
    // 3,880 for 2,000 activities.
    if (level % levelsPerTower > 0) link(i - perLevel, i, random() < 0.1 ? 'FF' : 'FS', 0);
  }
  for (let i = perLevel; relationships.length < 2 * activityCount; i += 7) link((i * 3) % i, i, 'FS', 0);

  const planned: Schedule = {
    projectId: 'large',
    projectCode: 'LARGE',
    projectName: 'Large project',
    dataDate: projectStart,
    activities,
    wbs,
    relationships,
    calendars,
    defaultCalendarId: calendars[0].id,
    resources: [],
    assignments: [],
  };
  return scheduleProject(withProgress(scheduleProject(planned).schedule)).schedule;
}

/** The third of the activities that start first: done where they end before the data date, else half done. */
function withProgress(schedule: Schedule): Schedule {
  // Needs the dates of the first run. The sort reorders only the array that map has made, not the
  // activities.
  const starts = schedule.activities.map((activity) => activity.start!).sort((a, b) => a - b);
  // Takes 08:00 UTC on the day of that start, which may lie before or after it: 13:00 moves back
  // five hours, 02:00 moves on six.
  const dataDate = Math.floor(starts[Math.floor(starts.length / 3)] / dayMs) * dayMs + 8 * 3_600_000;
  const activities = schedule.activities.map((activity): Activity => {
    const baseline = { ...activity, baselineStart: activity.start, baselineFinish: activity.finish };
    if (activity.start! >= dataDate) return baseline;
    if (activity.finish! <= dataDate) {
      const actual = { actualStart: activity.start, actualFinish: activity.finish };
      return { ...baseline, ...actual, status: 'complete', percentComplete: 100, remainingDurationHours: 0 };
    }
    // Half the duration, however much time has passed, to agree with the 50 percent: 40 hours
    // leave 20.
    const remainingDurationHours = activity.originalDurationHours! / 2;
    return {
      ...baseline,
      actualStart: activity.start,
      status: 'in-progress',
      percentComplete: 50,
      remainingDurationHours,
    };
  });
  return { ...schedule, dataDate, activities };
}

function makeCalendars(): WorkCalendar[] {
  // Six dates in each of ten years, not in order of time: i = 23 gives 4 May 2029.
  const holidays = Array.from({ length: 60 }, (_, i) => Date.UTC(2026 + (i % 10), Math.floor(i / 10) * 2, 1 + (i % 5)));
  const sixDays = { ...standardCalendar('6d', 'Six days'), holidays };
  // The spread copies only the top level, so this writes into the very week that standardCalendar
  // returned.
  sixDays.week[6] = [[8, 13]];
  const nights = standardCalendar('n', 'Night shift');
  // A night crosses midnight, so each working day holds the end of one and the beginning of
  // another, nine hours in all. Days off stay empty.
  nights.week = nights.week.map((spans) =>
    spans.length > 0
      ? [
          [0, 5],
          [20, 24],
        ]
      : [],
  );
  // The first calendar becomes the project's default. The weekend calendar works on the very dates
  // that the first two have as holidays.
  return [
    { ...standardCalendar('5d', 'Five days'), holidays },
    sixDays,
    nights,
    { ...standardCalendar('w', 'Weekends'), workdays: holidays.map((date) => ({ date, spans: [[9, 13]] })) },
    twentyFourHourCalendar('24', 'Around the clock'),
  ];
}

const activityId = (index: number) => String(100_000 + index);

function wbsNode(code: string, parentId: string | null, name: string, seq: number): WbsNode {
  return { id: code, parentId, code, name, seq };
}
