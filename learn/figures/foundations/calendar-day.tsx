/*
 * Draws one working day as two rows of bars: the whole span on top, and below it the two blocks of
 * work with the break between them. The bar positions, the hour sums and the times in the bars and
 * notes are all derived from `day` and `pause`. The title and the label are plain text, so a
 * change of hours has to be carried into them by hand.
 */
import { formatClockTime } from '../../../src/basics/time';
import { pc } from '../../pieces/numbers';
import { Bar, Figure, Note, T } from '../kit';

const day = { start: 7, end: 17 };
const pause = { start: 12, end: 13 };
const gross = day.end - day.start;
const morning = pause.start - day.start;
const afternoon = day.end - pause.end;
/**
 * 5 + 4 = 9 hours. The red note divides gross by net: 10 / 9 - 1 is about 0.11, the share by which
 * the work overruns.
 */
const net = morning + afternoon;

const times = (start: number, end: number) => `${formatClockTime(start)}–${formatClockTime(end)}`;
/**
 * Maps an hour to an x position, with the day filling 680 units from x = 60: 7 gives 60, 12 gives
 * 400 and 17 gives 740.
 */
const place = (hour: number) => 60 + (680 * (hour - day.start)) / gross;
/**
 * The width is a difference of two places, so neighbouring bars meet exactly: the break gets x =
 * 400 and w = 68, and the afternoon starts at 468.
 */
const span = (start: number, end: number) => ({ x: place(start), w: place(end) - place(start) });

export function CalendarDay() {
  return (
    <Figure
      height={205}
      title="TEN HOURS ON SITE ARE NINE HOURS OF WORK"
      label="From 07:00 to 17:00 are ten hours. Without the break from 12:00 to 13:00, nine of them are worked."
    >
      <Bar {...span(day.start, day.end)} y={36} h={30} fill="rule" as="k">
        {formatClockTime(day.start)} to {formatClockTime(day.end)}: {gross} hours gross
      </Bar>
      <Bar {...span(day.start, pause.start)} y={84} h={34} fill="teal">
        {times(day.start, pause.start)}: {morning} h
      </Bar>
      <Bar {...span(pause.start, pause.end)} y={84} h={34} fill="red">
        Break
      </Bar>
      <Bar {...span(pause.end, day.end)} y={84} h={34} fill="teal">
        {times(pause.end, day.end)}: {afternoon} h
      </Bar>
      <T x={400} y={140} as="k" anchor="middle">
        {morning} + {afternoon} = {net} hours net
      </T>
      <Note
        x={60}
        y={152}
        w={340}
        h={44}
        color="red"
        anchor="middle"
        head={`Calendar set to ${gross} hours a day?`}
        lines={[`The work takes about ${pc(gross / net - 1, 0)} longer than planned.`]}
      />
      <Note
        x={420}
        y={152}
        w={320}
        h={44}
        color="grn"
        anchor="middle"
        head="Enter two blocks of work instead:"
        lines={[`${times(day.start, pause.start)} and ${times(pause.end, day.end)}.`]}
      />
    </Figure>
  );
}
