/*
 * Runs a guessing game: a random curve is drawn, the learner names its shape, and right answers in
 * a row are counted. A round holds the curve and the score before the answer, while picked holds
 * the answer itself. Picking reports the new streak to the challenge at once; going on stores that
 * streak in the next round and clears the answer. The drawing shows bars, peak and halfway value
 * but does not name the shape.
 */
import { useState } from 'react';
import { roundTo } from '../../../src/basics/numbers';
import { classNames } from '../../../src/ui/class-names';
import { C } from '../../pieces/colors';
import { sampled } from '../../pieces/curves';
import { focusOnArrival } from '../../pieces/focus';
import { Verdict } from '../../pieces/verdict';
import { Chart, type Draw } from '../kit/chart';
import { axes, bar, dashedLine, gridY, monoFont, poly, scale, tx, txFitting } from '../kit/drawing';
import type { WidgetContext, WidgetSpec } from '../kit/widget';
import { periodic, periods, type Shape, shapes } from './shapes';

const inARow = 8;

export const scurve: WidgetSpec = {
  t: 'S-curve explorer',
  tag: 'shape · histogram · where the peak sits',
  chal: {
    text: 'Pick the shape that the curve shows, then press “Next curve”. Try to get eight in a row.',
    test: (state: { streak: number }) => state.streak >= inARow,
  },
  mount: (context) => <Explorer {...context} />,
};

/** A curve to name, and how the learner stands before it. */
interface Round {
  /**
   * Counts up from 1 and serves as the key of the button row, so the buttons are built anew each
   * round even when the same shape comes up twice.
   */
  number: number;
  shape: Shape;
  /**
   * Right answers in a row before this curve is answered.
   */
  streak: number;
  best: number;
}

/**
 * Draws from all the shapes each time, so a shape may follow itself. The score passes through
 * unchanged; the caller has to bring it up to date first.
 */
function nextRound({ number, streak, best }: Omit<Round, 'shape'>): Round {
  return { number: number + 1, shape: shapes[Math.floor(Math.random() * shapes.length)], streak, best };
}

function Explorer({ report }: WidgetContext) {
  // The initial round is made in a function, so that a later render does not draw another random
  // curve for nothing. It starts from number 0 and so becomes round 1.
  const [round, setRound] = useState(() => nextRound({ number: 0, streak: 0, best: 0 }));
  const [picked, setPicked] = useState<Shape | null>(null);
  const { number, shape, streak, best } = round;
  // One wrong answer sets the streak back to 0. Both pick and goOn use this, so the streak
  // reported and the streak stored agree.
  const streakAfter = (choice: Shape | null) => (choice === shape ? streak + 1 : 0);
  const halfway = `${roundTo(shape.earned(0.5) * 100, 0)}%`;

  const pick = (choice: Shape) => {
    // The first answer stands. Without this, a learner could read the verdict and then click the
    // right button.
    if (picked) return;
    setPicked(choice);
    // Reported before the round changes: with 7 in a row, a right answer reports 8 and meets the
    // challenge, while the row still shows 7 until the next curve.
    report({ streak: streakAfter(choice) });
  };
  const goOn = () => {
    // Has to be worked out from the old round and the old answer, before both are replaced.
    const reached = streakAfter(picked);
    setPicked(null);
    setRound(nextRound({ number, streak: reached, best: Math.max(best, reached) }));
  };

  return (
    <>
      <Chart ratio={0.34} label="Cumulative curve, shape hidden — classify it" draw={drawCurve(shape)} />
      <div className="rowbtns" key={number}>
        {shapes.map((choice, place) => (
          <button
            key={choice.name}
            // The button for the next curve, which had the focus, is gone.
            ref={number > 1 && place === 0 ? focusOnArrival : undefined}
            type="button"
            className={classNames('btn sm', choice !== picked && 'sec')}
            aria-pressed={choice === picked}
            onClick={() => pick(choice)}
          >
            {choice.name}
          </button>
        ))}
        <span className="gap" />
        <span className="muted sm">
          in a row <b>{streak}</b> / {inARow} · best <b>{best}</b>
        </span>
      </div>
      <div aria-live="polite">
        {picked && (
          <Verdict
            kind={picked === shape ? 'ok' : 'no'}
            lead={picked === shape ? `Correct — ${shape.name}.` : `Not quite — it is ${shape.name}.`}
          >
            <p>
              {shape.meaning} Halfway through, {halfway} of the value is earned.
            </p>
          </Verdict>
        )}
      </div>
      {picked && (
        <button type="button" className="btn sm" onClick={goOn}>
          Next curve →
        </button>
      )}
    </>
  );
}

function drawCurve({ earned }: Shape): Draw {
  return (g, w, ht) => {
    const pad = { l: 40, r: 12, t: 22, b: 40 };
    const right = w - pad.r;
    const bottom = ht - pad.b;
    const x = scale(0, 1, pad.l, right);
    const y = scale(0, 1, bottom, pad.t);
    const { added, peak, peakAt } = periodic(earned);
    gridY(g, w, ht, pad, 4);
    const step = (right - pad.l) / periods;
    for (const [period, value] of added.entries()) {
      // Bars are scaled to the busiest period, which reaches 42% of the plot height. They show the
      // pattern and cannot be read against the percentages of the axis.
      const height = (value / added[peak]) * 0.42 * (bottom - pad.t);
      bar(g, pad.l + period * step + 0.5, bottom - height, step - 1, height, '#DCE5EC');
    }
    poly(
      g,
      sampled(60, (elapsed) => [x(elapsed), y(earned(elapsed))]),
      C.teal,
      2.5,
    );
    // The middle of the busiest period, matching how peakAt is worked out: period 16 gives 16.5 /
    // 24 = 0.6875, labelled 69%.
    const middle = x((peak + 0.5) / periods);
    dashedLine(g, [middle, pad.t], [middle, bottom], C.red);
    tx(g, `periodic peak @ ${peakAt}% elapsed`, middle, 14, C.red, monoFont(11), 'center');
    axes(g, w, ht, pad, 'elapsed duration →');
    for (const share of [0, 0.5, 1]) tx(g, `${share * 100}%`, pad.l - 5, y(share) + 4, C.mute, monoFont(11), 'right');
    const halfway = `${roundTo(earned(0.5) * 100, 0)}%`;
    // The same fact in two wordings, the longer one first, handed over with the width of the plot.
    const texts = [`at 50% elapsed: ${halfway} of value earned`, `at 50% elapsed: ${halfway} earned`];
    txFitting(g, texts, x(0.5), bottom + 16, right - pad.l, C.navy);
  };
}
