/*
 * Shows what a relationship and its lag do to the dates of a successor. `work` gets the start and
 * finish from `successorDates` and derives the days both jobs share. `Result` passes these figures
 * to `Meaning`, which comments on the choice, and to `drawBars`, which paints the two jobs and
 * their link. Day 0 is the start of the predecessor throughout, so a successor may well have
 * negative dates.
 */
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { signed } from '../../pieces/numbers';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range, select } from '../kit/controls';
import { bar, dashedLine, displayFont, line, monoFont, poly, scale, tx, txFitting } from '../kit/drawing';

type Relationship = 'FS' | 'SS' | 'FF' | 'SF' | 'SS+FF';

/** All in days from the start of the predecessor. */
interface Figures {
  type: Relationship;
  lag: number;
  predecessor: number;
  start: number;
  finish: number;
  overlap: number;
}

export const rel = calculator({
  t: 'Relationship explorer',
  tag: 'FS · SS · FF · SF with lag',
  controls: {
    type: select<Relationship>('Relationship', {
      FS: 'FS — Finish to Start',
      SS: 'SS — Start to Start',
      FF: 'FF — Finish to Finish',
      SF: 'SF — Start to Finish',
      'SS+FF': 'SS + FF pair',
    }),
    lag: range('Lag (days)', -8, 12, 1, 3),
    predecessor: range('Predecessor duration', 4, 30, 1, 20),
    successor: range('Successor duration', 4, 30, 1, 18),
  },
  work({ type, lag, predecessor, successor }): Figures {
    const [start, finish] = successorDates(type, lag, predecessor, successor);
    // The later start is taken from the earlier finish. SS+FF with a lag of 3 gives min(20, 23) −
    // max(0, 3) = 17. Jobs that never meet would give a negative number, which becomes 0: SF with
    // a lag of −2 ends on day −2, before the predecessor begins.
    const overlap = Math.max(0, Math.min(predecessor, finish) - Math.max(0, start));
    return { type, lag, predecessor, start, finish, overlap };
  },
  chal: {
    text: 'A cable crew follows a trenching crew along the route. Choose the relationship that ties both ends together, with a positive lag.',
    test: ({ type, lag }) => type === 'SS+FF' && lag > 0,
  },
  Result: (figures) => {
    const { type, lag, start, finish, overlap } = figures;
    const days = signed(lag, 0);
    return (
      <>
        <Chart
          ratio={0.3}
          label="Two bars showing the effect of the selected relationship type and lag"
          draw={drawBars(figures)}
        />
        <Tiles>
          <Kpi k="Reads as" v={type === 'SS+FF' ? `SS${days} & FF${days}` : type + days} />
          <Kpi k="Successor start" v={`day ${start}`} />
          <Kpi k="Successor finish" v={`day ${finish}`} />
          <Kpi k="Overlap" v={`${overlap} d`} sub="days run in parallel" />
        </Tiles>
        <Meaning {...figures} />
      </>
    );
  },
});

/**
 * Each type fixes one end of the successor, and the duration gives the other. With a predecessor
 * of 20, a successor of 18 and a lag of 3, FS runs from 23 to 41 and FF from 5 to 23.
 */
function successorDates(type: Relationship, lag: number, predecessor: number, successor: number): [number, number] {
  switch (type) {
    case 'FS':
      return [predecessor + lag, predecessor + lag + successor];
    case 'SS':
      return [lag, lag + successor];
    case 'FF':
      return [predecessor + lag - successor, predecessor + lag];
    case 'SF':
      return [lag - successor, lag];
    case 'SS+FF':
      // SS sets the start, and the finish is the later of what the duration and FF ask for. With
      // 20, 18 and a lag of 3 that is max(21, 23) = 23, so the bar spans 20 days although the work
      // takes 18.
      return [lag, Math.max(lag + successor, predecessor + lag)];
  }
}

/** What a planner would say to such a link; an ordinary one needs no remark. */
function Meaning({ type, lag, predecessor }: Figures) {
  // A lead is answered first, whatever the type, so the cases below can count on a lag of 0 or
  // more.
  if (lag < 0) {
    return (
      <Advice kind="no" lead="Negative lag — a lead.">
        The DCMA check wants none. A lead counts back from a day that has not come yet and can still move. If the two
        jobs really overlap, say so: link their starts with a positive lag, or split the predecessor where the successor
        can begin.
      </Advice>
    );
  }
  switch (type) {
    case 'FS':
      return null;
    case 'SS':
      return (
        <Advice kind="hint" lead="SS alone leaves the finish unconstrained.">
          Nothing stops the successor from finishing before the predecessor: cable laid in a trench that is not yet dug.
          An FF link closes that end.
        </Advice>
      );
    case 'FF':
      return (
        <Advice kind="hint" lead="FF alone leaves the start unconstrained.">
          The longer the successor takes, the earlier it starts: on day one if need be, before the predecessor has
          produced anything to work on. An SS link closes that end.
        </Advice>
      );
    case 'SF':
      return (
        <Advice kind="hint" lead="SF is genuinely rare.">
          It suits a shift hand-over, where the night shift leaves only once the day shift has come, or a temporary
          supply that stays until the permanent one is live. Anywhere else, suspect a link drawn the wrong way round.
        </Advice>
      );
    case 'SS+FF':
      // The successor starts on day `lag`, so from this point on the two jobs share no day.
      if (lag >= predecessor) {
        return (
          <Advice kind="hint" lead="Nobody is left to follow.">
            With a lag of {lag} days, the first crew has finished before the second one starts. A plain FS link says
            that more simply.
          </Advice>
        );
      }
      return (
        <Advice kind="ok" lead="The pursuit pattern.">
          {lag > 0
            ? `SS+${lag} gives the following crew a working front, ${lag === 1 ? 'one day' : `${lag} days`} deep.`
            : 'SS+0 lets both crews start on the same morning; add a lag, and the second one has a working front.'}{' '}
          The FF link keeps it from finishing first. For two crews that follow each other along a route, this is the
          correct model.
        </Advice>
      );
  }
}

function drawBars({ type, lag, predecessor, start, finish, overlap }: Figures): Draw {
  return (g, w, ht) => {
    const pad = { l: 32, r: 12, t: 12, b: 22 };
    const bottom = ht - pad.b;
    // Day 0 stays in view even when the successor starts later, because the predecessor is drawn
    // from there.
    const first = Math.min(0, start);
    const last = 1.12 * Math.max(predecessor, finish, 1);
    const x = scale(first, last, pad.l, w - pad.r);
    const height = Math.min(44, (bottom - pad.t) * 0.32);
    const yA = pad.t + (bottom - pad.t) * 0.25 - height / 2;
    const yB = pad.t + (bottom - pad.t) * 0.75 - height / 2;

    // Takes the closest spacing of labels that leaves them at least 26 pixels apart, or else 40
    // days. The candidates must be multiples of 5, since grid lines stand on those days alone.
    const labelled = [5, 10, 20].find((days) => x(days) - x(0) >= 26) ?? 40;
    // Begins at the first multiple of 5 inside the chart. For a start of −2 that is −0, which
    // still equals 0 and prints as “0”.
    for (let day = Math.ceil(first / 5) * 5; day <= last; day += 5) {
      line(g, [x(day), pad.t], [x(day), bottom], day === 0 ? C.rule : '#EDF1F5', 1);
      if (day % labelled === 0) tx(g, `${day}`, x(day), ht - 7, C.mute, monoFont(11), 'center');
    }

    const colB = lag < 0 ? C.red : type === 'SS+FF' ? C.grn : C.teal;
    const job = (letter: string, name: string, from: number, to: number, y: number, col: string) => {
      // Two pixels at least, so that a short job on a long scale stays visible.
      const width = Math.max(2, x(to) - x(from));
      const baseline = y + height / 2 + 4;
      bar(g, x(from), y, width, height, col);
      tx(g, letter, 8, baseline, col, displayFont(13));
      txFitting(g, [`${letter}  ${name}`, name], x(from) + width / 2, baseline, width - 8, '#fff', displayFont(12));
    };
    // Painted before the jobs, so that their bars lie on top of the band. It reaches 5 pixels
    // beyond them above and below.
    if (overlap > 0) {
      const from = x(Math.max(0, start));
      bar(g, from, yA - 5, x(Math.min(predecessor, finish)) - from, yB + height - yA + 10, 'rgb(180 134 47 / 22%)');
    }
    job('A', 'predecessor', 0, predecessor, yA, C.navy);
    job('B', 'successor', start, finish, yB, colB);

    /** Goes down from an end of A, across, and into an end of B. */
    const connect = (from: number, to: number, across: number, col: string) => {
      // `across` is a share of the gap between the bars: 0 runs along the bottom of A, 1 along the
      // top of B.
      const y = yA + height + (yB - yA - height) * across;
      dashedLine(g, [x(from), yA + height], [x(from), y], col);
      dashedLine(g, [x(from), y], [x(to), y], col);
      dashedLine(g, [x(to), y], [x(to), yB - 5], col);
      poly(
        g,
        [
          [x(to) - 4, yB - 7],
          [x(to) + 4, yB - 7],
          [x(to), yB],
        ],
        null,
        0,
        col,
      );
    };
    const colLink = lag < 0 ? C.red : C.amb;
    // For the SS+FF pair both tests are false, so the first link joins the two starts. The second
    // then joins the finishes, lower in the gap, so that their level stretches do not coincide.
    const leavesFinish = type === 'FS' || type === 'FF';
    const entersFinish = type === 'FF' || type === 'SF';
    connect(leavesFinish ? predecessor : 0, entersFinish ? finish : start, 0.35, colLink);
    if (type === 'SS+FF') connect(predecessor, finish, 0.6, C.grn);
  };
}
