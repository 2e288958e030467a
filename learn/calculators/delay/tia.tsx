/*
 * Measures the delay from one event twice, once against the float in the baseline and once against
 * the float left when the event struck, and shows how far apart the results lie. The control
 * values pass through work, which hands them on together with the results, because the result view
 * receives the figures alone. The exercise, tiles, advice and chart all read that one object. They
 * share the sign of diff: above zero the baseline method finds less delay than the other, below
 * zero more.
 */
import { counted } from '../../../src/basics/texts';
import { Callout } from '../../pieces/callout';
import { C } from '../../pieces/colors';
import { Kpi, Tiles } from '../../pieces/kpi';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range } from '../kit/controls';
import { axes, bar, displayFont, line, monoFont, scale, tx, txFitting } from '../kit/drawing';
import { labelsOf } from '../kit/labels';

interface Figures {
  event: number;
  /** The float of the chain in the baseline, and when the event struck. */
  baselineFloat: number;
  eventFloat: number;
  /** What each of the two methods measures. */
  iap: number;
  tia: number;
  /**
   * Signed, as tia minus iap. An event of 55 days with floats of 20 and 0 gives 55 - 35 = 20.
   */
  diff: number;
}

export const tia = calculator({
  t: 'TIA simulator',
  tag: 'why the base programme changes the answer',
  controls: {
    event: range('Event duration (days)', 10, 90, 5, 55),
    baselineFloat: range('Float on that chain — BASELINE', 0, 60, 1, 20),
    eventFloat: range('Float on that chain — AT EVENT DATE', 0, 60, 1, 0),
  },
  note: 'One event on one project; only the programme you insert it into differs. It opens as real projects do: by the event date, the chain has used up its float.',
  work({ event, baselineFloat, eventFloat }): Figures {
    // Float takes up days of the event, and only the rest delays completion. The floor of 0 covers
    // float longer than the event: 10 days against 20 of float give 0, not -10.
    const iap = Math.max(0, event - baselineFloat);
    const tia = Math.max(0, event - eventFloat);
    return { event, baselineFloat, eventFloat, iap, tia, diff: tia - iap };
  },
  chal: {
    text: 'Set the baseline float so that Impacted As-Planned understates the delay by exactly 20 days.',
    // The sign counts: overstating by 20 days gives -20 and does not pass.
    test: ({ diff }) => diff === 20,
  },
  Result: (figures) => {
    const { event, iap, tia, diff } = figures;
    return (
      <>
        <Chart
          ratio={0.32}
          label="Comparison of impact measured by impacted as-planned versus time impact analysis"
          draw={drawMethods(figures)}
        />
        <Tiles>
          <Kpi k="Event duration" v={`${event} d`} />
          <Kpi k="Impacted As-Planned" v={`${iap} d`} sub="MIP 3.6 — baseline base" tone="bad" />
          <Kpi k="Time Impact Analysis" v={`${tia} d`} sub="MIP 3.7 — updated base" tone="good" />
          <Kpi k="Difference" v={`${diff} d`} sub={caption(diff)} tone={diff === 0 ? 'good' : 'bad'} />
        </Tiles>
        <Advice kind={diff === 0 ? 'hint' : 'no'} lead={comparisonOfMethods(figures)}>
          {onBaseline(figures)} {atEventDate(figures)} Time Impact Analysis inserts the event into the programme as
          updated just before it, and therefore measures {counted(tia, 'day')}.
        </Advice>
        <Callout kind="tip" title="The distinction in one line">
          <p>
            Impacted As-Planned inserts the event into a programme that events have already overtaken. AACE keeps the
            two apart in just this way: a single base, the one fixed baseline (MIP 3.6), against multiple bases, a
            series of updated programmes (MIP 3.7).
          </p>
        </Callout>
      </>
    );
  },
});

/** Which way the method errs that works on the untouched baseline, if it does. */
export function comparisonOfMethods({ baselineFloat, eventFloat, diff }: Figures): string {
  if (diff !== 0) {
    const errs = diff > 0 ? 'understates' : 'overstates';
    return `Impacted As-Planned ${errs} the delay by ${counted(Math.abs(diff), 'day')}.`;
  }
  // Unequal floats give equal impacts only where both impacts are 0, so that each float covers the
  // whole event, as 20 and 30 days do for an event of 10.
  return baselineFloat === eventFloat
    ? 'With identical float in both programmes the two methods agree — which is the rare case.'
    : 'Both floats absorb the event, so the two methods agree.';
}

function caption(diff: number): string {
  if (diff === 0) return 'the methods agree';
  return diff > 0 ? 'understated by IAP' : 'overstated by IAP';
}

function onBaseline({ event, baselineFloat }: Figures): string {
  if (baselineFloat === 0) {
    return `The baseline gave this chain no float, so an analysis on the untouched baseline counts all ${event} days.`;
  }
  const swallowed = baselineFloat < event ? `${baselineFloat} of the ${event} days` : `all ${event} days`;
  return `The baseline gave this chain ${counted(baselineFloat, 'day')} of float, so an analysis on the untouched baseline lets the float swallow ${swallowed}.`;
}

function atEventDate({ baselineFloat, eventFloat }: Figures): string {
  // Equal floats are settled first, so that a float of 0 further down means one that was used up:
  // 0 and 0 reads as unchanged, 20 and 0 as none left.
  if (eventFloat === baselineFloat) return 'By the event date that had not changed.';
  if (eventFloat > baselineFloat) {
    return `By the event date it had ${baselineFloat > 0 ? 'more, ' : ''}${counted(eventFloat, 'day')}.`;
  }
  return eventFloat === 0
    ? 'By the event date none of that float was left.'
    : `By the event date only ${counted(eventFloat, 'day')} of it ${eventFloat === 1 ? 'was' : 'were'} left.`;
}

/**
 * Each method gets a row of two bars: the event, and below it the float followed by the net
 * impact. The 30 pixels kept off the row height hold the line and text for the difference.
 */
function drawMethods({ event, baselineFloat, eventFloat, iap, tia, diff }: Figures): Draw {
  return (g, w, ht) => {
    const isNarrow = w < 560;
    const pad = { l: isNarrow ? 70 : 164, r: 14, t: 12, b: 8 };
    // The bars end at the event at the latest, so adding the larger float leaves space on the
    // right for the impact label. The opening values give 1.05 * (55 + 20) = 78.75 days.
    const most = 1.05 * Math.max(60, event + Math.max(baselineFloat, eventFloat));
    const x = scale(0, most, pad.l, w - pad.r);
    const rowHeight = (ht - pad.t - pad.b - 30) / 2;
    const barHeight = 0.36 * rowHeight;
    const labels = labelsOf(g, w, ht);
    // An empty span has a width of -8, in which no text fits, so a float of 0 gets no label.
    const inside = (texts: string[], from: number, to: number, y: number, col: string) =>
      txFitting(g, texts, x((from + to) / 2), y + barHeight / 2 + 4, x(to) - x(from) - 8, col);

    axes(g, w, ht, pad);
    const rows = [
      { base: 'BASELINE', method: 'Impacted As-Planned', short: 'IAP', float: baselineFloat, impact: iap, col: C.red },
      { base: 'UPDATED', method: 'Time Impact Analysis', short: 'TIA', float: eventFloat, impact: tia, col: C.grn },
    ];
    for (const [place, { base, method, short, float, impact, col }] of rows.entries()) {
      const y = pad.t + place * rowHeight;
      const lower = y + barHeight + 3;
      tx(g, isNarrow ? base : `${base} base`, pad.l - 8, y + 12, C.navy, displayFont(isNarrow ? 10 : 12), 'right');
      tx(g, `(${isNarrow ? short : method})`, pad.l - 8, y + 26, C.mute, monoFont(11), 'right');
      bar(g, x(0), y, x(event) - x(0), barHeight, C.navy);
      inside([`event  ${event} d`, `${event} d`], 0, event, y, '#fff');
      // Float beyond the event is cut off here, though its label still states it in full. Absorbed
      // and impact therefore add up to the event: 20 + 35 = 55.
      const absorbed = Math.min(float, event);
      bar(g, x(0), lower, x(absorbed) - x(0), barHeight, '#D7E2EA');
      inside([`${float} d float absorbs impact`, `${float} d float`, `${float} d`], 0, absorbed, lower, C.ink);
      bar(g, x(absorbed), lower, x(impact) - x(0), barHeight, col);
      const text = `${impact} d net impact`;
      const baseline = lower + barHeight / 2 + 4;
      // Near the right edge a label is moved left to stay on the canvas. With the lower bars
      // marked as taken, a label moved onto them is refused, and the text goes inside the impact
      // bar instead.
      labels.avoid([x(0), baseline], [x(event), baseline]);
      if (!labels.put(text, [[x(event) + 7, baseline]], col, monoFont(11, 'bold'))) {
        inside([text, `${impact} d`], absorbed, event, lower, '#fff');
      }
    }
    if (diff === 0) return;
    const y = ht - pad.b - 22;
    line(g, [x(iap), y], [x(tia), y], C.amb, 4);
    const days = counted(Math.abs(diff), 'day');
    const texts =
      diff > 0
        ? [`${days} of delay that Impacted As-Planned simply loses`, `${days} lost by IAP`]
        : [`${days} of delay that Impacted As-Planned invents`, `${days} invented by IAP`];
    txFitting(g, texts, (x(iap) + x(tia)) / 2, y + 14, w - 8, C['amb-text'], monoFont(11, 'bold'));
  };
}
