/** An activity of a small network whose links are all finish-to-start without lag, on one calendar. */
export interface NetworkActivity {
  id: string;
  name: string;
  days: number;
  /** The ids of its predecessors. */
  after: string[];
}

interface ActivityDates {
  earlyStart: number;
  earlyFinish: number;
  lateStart: number;
  lateFinish: number;
  totalFloat: number;
  freeFloat: number;
}

/** Dates and floats by id, counted from day 0. Predecessors stand before their successors, and the last activity ends all. */
export function datesOf(activities: NetworkActivity[]): Record<string, ActivityDates> {
  const starts: Record<string, number> = {};
  const finishes: Record<string, number> = {};
  for (const { id, days, after } of activities) {
    starts[id] = Math.max(0, ...after.map((before) => finishes[before]));
    finishes[id] = starts[id] + days;
  }
  const end = Math.max(...Object.values(finishes));
  const dates: Record<string, ActivityDates> = {};
  for (const { id, days } of activities.toReversed()) {
    const next = activities.filter(({ after }) => after.includes(id)).map((successor) => dates[successor.id]);
    const lateFinish = Math.min(end, ...next.map(({ lateStart }) => lateStart));
    dates[id] = {
      earlyStart: starts[id],
      earlyFinish: finishes[id],
      lateStart: lateFinish - days,
      lateFinish,
      totalFloat: lateFinish - finishes[id],
      freeFloat: Math.min(end, ...next.map(({ earlyStart }) => earlyStart)) - finishes[id],
    };
  }
  return dates;
}
