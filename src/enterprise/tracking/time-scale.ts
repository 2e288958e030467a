import { spanOfDates } from '../../basics/date-span';
import { monthAbbrev, monthStartPlus, type Time } from '../../basics/time';
import type { TrackingBand } from '../../core/company/tracking/tracking-bands';

/** The time column of the chart, in pixels. */
export const timeWidth = 900;

export interface TimeScale {
  from: Time;
  /** At least 1 ms. */
  span: number;
}

interface TimeMark {
  x: number;
  text: string;
  isYear: boolean;
}

/** The time that all dates of the projects take; null when they have none. */
export function timeScale(bands: readonly Pick<TrackingBand, 'projects'>[]): TimeScale | null {
  const projects = bands.flatMap((band) => band.projects);
  const span = spanOfDates((add) => {
    for (const { start, finish, baselineFinish, dataDate } of projects) {
      for (const date of [start, finish, baselineFinish, dataDate]) add(date);
    }
  });
  return span && { from: span.start, span: Math.max(1, span.finish - span.start) };
}

export function xOfTime({ from, span }: TimeScale, time: Time): number {
  return ((time - from) / span) * timeWidth;
}

/** Every New Year within the scale; also months where there is room for them, and only some years where there is none. */
export function timeMarks(scale: TimeScale): TimeMark[] {
  const leastMonths = (leastWidth / timeWidth) * (scale.span / monthMs);
  const step = monthSteps.find((months) => months >= leastMonths) ?? monthSteps[monthSteps.length - 1];
  const marks: TimeMark[] = [];
  let time = monthStartPlus(scale.from - 1, 1);
  time = monthStartPlus(time, (step - (monthNumber(time) % step)) % step);
  for (; time <= scale.from + scale.span; time = monthStartPlus(time, step)) {
    const date = new Date(time);
    const isYear = date.getUTCMonth() === 0;
    marks.push({ x: xOfTime(scale, time), text: isYear ? `${date.getUTCFullYear()}` : monthAbbrev(date), isYear });
  }
  return marks;
}

/** The room that a mark takes with its text, in pixels. */
const leastWidth = 40;
const monthMs = 2_629_746_000;
/** How many months may lie between two marks: all but the first two are whole years. */
const monthSteps = [1, 3, 12, 60, 120, 600, 1200, 12_000] as const;

function monthNumber(time: Time): number {
  const date = new Date(time);
  return date.getUTCFullYear() * 12 + date.getUTCMonth();
}
