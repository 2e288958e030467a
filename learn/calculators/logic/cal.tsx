/*
 * Checks a working calendar against the hours-per-day setting by which P6 turns hours into days.
 * `work` derives the span of the day, the hours left after the break and whether these match the
 * setting. `Result` shows the figures as tiles, while `Conversion` words the verdict and `drawDay`
 * paints the day and the week. The helpers keep no state and read just what `work` returned.
 */
import { counted } from '../../../src/basics/texts';
import { formatClockTime } from '../../../src/basics/time';
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { num, signed } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range } from '../kit/controls';
import { bar, displayFont, monoFont, scale, tx, txFitting } from '../kit/drawing';

interface Figures {
  days: number;
  /** Hours of the day. */
  start: number;
  finish: number;
  /** From start to finish, in hours. */
  gross: number;
  /** The break, in minutes. */
  lunch: number;
  /** What is worked, in hours. */
  net: number;
  /** The hours by which durations are turned into days. */
  admin: number;
  isConsistent: boolean;
}

export const cal = calculator({
  t: 'Calendar builder',
  tag: 'gross span · net hours · conversion factor',
  controls: {
    start: range('Start hour', 5, 10, 0.5, 7),
    finish: range('Finish hour', 12, 22, 0.5, 17),
    lunch: range('Breaks (minutes)', 0, 120, 15, 60),
    days: range('Days per week', 4, 7, 1, 6),
    admin: range('Admin hours/day setting', 6, 12, 0.5, 8),
  },
  // Opening values: 7 to 17 is a gross of 10 hours, the 60-minute break leaves a net of 9, and an
  // admin of 8 makes that inconsistent. Both subtractions stop at zero, so a break longer than the
  // day gives 0, not negative hours.
  work({ start, finish, lunch, days, admin }): Figures {
    const gross = Math.max(0, finish - start);
    const net = Math.max(0, gross - lunch / 60);
    return { days, start, finish, gross, lunch, net, admin, isConsistent: Math.abs(net - admin) <= 0.001 };
  },
  chal: {
    text: 'Build a six-day calendar that starts at 07:00, with a gross span of ten hours that includes a lunch break.',
    // Half-hour steps are exact in binary, so strict equality is enough. Together, start and gross
    // fix the finish at 17.
    test: ({ days, start, gross, lunch }) => days === 6 && start === 7 && gross === 10 && lunch > 0,
  },
  Result: (figures) => {
    const { days, start, finish, gross, lunch, net, admin, isConsistent } = figures;
    return (
      <>
        <Chart
          ratio={0.22}
          label="Timeline of a working day showing gross span split by the break into net working time"
          draw={drawDay(figures)}
        />
        <Tiles>
          <Kpi k="Gross span" v={`${num(gross)} h`} sub={`${formatClockTime(start)} → ${formatClockTime(finish)}`} />
          <Kpi k="Break" v={`${num(lunch, 0)} min`} />
          <Kpi k="Net working" v={`${num(net)} h`} sub="per day" tone="good" />
          <Kpi k="Week" v={`${num(net * days, 1)} h`} sub={counted(days, 'day')} />
          <Kpi k="Admin setting" v={`${num(admin, 1)} h`} sub="hours per day" tone={isConsistent ? 'good' : 'bad'} />
        </Tiles>
        <Conversion {...figures} />
        {lunch === 0 && (
          <Advice kind="hint" lead="No break deducted.">
            Crews eat, and they lay no cable while they do. Enter the day as two blocks of working time with the break
            between them.
          </Advice>
        )}
      </>
    );
  },
});

/** What the calendar and the admin setting make of a duration between them. */
function Conversion({ net, admin, isConsistent }: Figures) {
  if (isConsistent) {
    return (
      <Advice kind="ok" lead="Consistent.">
        Ten days typed are ten days worked, and are reported as ten.
      </Advice>
    );
  }
  // Comes before the percentage, which would read −100% here. A day from 10 to 12 with a
  // 120-minute break gets this far.
  if (net === 0) {
    return (
      <Advice kind="no" lead="The break takes up the whole day.">
        Nothing planned on this calendar would ever be finished.
      </Advice>
    );
  }
  // Measured against the setting, not the calendar: (9 − 8) / 8 is +12.5%, and ten days of work
  // become 90 / 8 = 11.25.
  const error = ((net - admin) / admin) * 100;
  return (
    <Advice kind="no" lead={`Conversion factor mismatch — ${signed(error, 1)}% on every duration.`}>
      This calendar works {num(net)} hours a day; the admin setting says {num(admin, 1)}. P6 keeps durations in hours
      and turns them into days by the admin setting, so ten days of work are reported as {num((net * 10) / admin, 1)}.
      Set the two equal, or state in the basis of schedule which one you use.
    </Advice>
  );
}

function drawDay({ start, finish, gross, lunch, net, days }: Figures): Draw {
  return (g, w, ht) => {
    const left = 10;
    const right = w - 10;
    // The floor of half an hour keeps the scale from having no width when gross is 0.
    const x = scale(start, start + Math.max(gross, 0.5), left, right);
    // Puts the break in the middle of the day: 7 + (10 − 1) / 2 = 11.5, so it lasts until 12.5.
    const breakStart = start + (gross - lunch / 60) / 2;
    const breakEnd = breakStart + lunch / 60;

    bar(g, left, 8, x(finish) - left, 18, '#E3E9EF');
    txFitting(g, [`gross span ${num(gross)} h`], (left + right) / 2, 21, right - left, C.mute);

    // The working day and the days of the week share the height that their captions leave.
    const free = ht - 88;
    // The 88 pixels set aside are 30 above the day, 36 between day and week, and 22 below. A
    // height of 188 leaves 100: 62 for the day, 38 for the week.
    const top = 30;
    const height = free * 0.62;
    const under = top + height + 17;
    // Paints a bar at once and hands back the result of `txFitting`, by which the caller knows
    // whether the caption found room.
    const block = (from: number, to: number, col: string, text: string) => {
      bar(g, x(from), top, x(to) - x(from), height, col);
      const middle = x((from + to) / 2);
      return txFitting(g, [text], middle, top + height / 2 + 4, x(to) - x(from) - 6, '#fff', monoFont(11, 'bold'));
    };
    const shift = (from: number, to: number) =>
      block(from, to, C.teal, `${formatClockTime(from)}–${formatClockTime(to)}`);
    shift(start, breakStart);
    shift(breakEnd, finish);
    // The condition also does the painting: without a break, `block` is not called and no empty
    // bar appears. When the caption does not fit, it goes below the bar, on the baseline of the
    // NET caption.
    if (lunch > 0 && !block(breakStart, breakEnd, C.red, 'break')) {
      tx(g, 'break', x((breakStart + breakEnd) / 2), under, C.red, monoFont(11, 'bold'), 'center');
    }
    tx(g, `NET ${num(net)} h`, left, under, C.navy, displayFont(13));

    const cell = (right - left) / 7;
    const cellHeight = free - height;
    for (let day = 0; day < 7; day++) {
      bar(g, left + day * cell + 1, ht - 22 - cellHeight, cell - 2, cellHeight, day < days ? C.grn : '#D5DDE4');
    }
    tx(g, `${counted(days, 'working day')} per week`, (left + right) / 2, ht - 8, C.mute, monoFont(11), 'center');
  };
}
