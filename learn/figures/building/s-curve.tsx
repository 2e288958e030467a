/*
 * Draws an S-curve over the histogram of its own increments, beside a small box of named shapes.
 * The curve, the bars and the line at the busiest moment all derive from share and peak, so they
 * move together when these change. The shapes in the box come from the progress calculator and
 * show the same functions as used there.
 */
import { shapes } from '../../calculators/progress/shapes';
import { logistic, sampled } from '../../pieces/curves';
import { Axes, Bar, Box, Curve, Figure, Line, T } from '../kit';

const plot = { x: 60, y: 40, w: 580, h: 136 };
/**
 * The y axis of SVG points down, so heights are subtracted from this base line.
 */
const foot = plot.y + plot.h;
const peak = 0.52;
/**
 * Cumulative progress at a fraction of the duration; it is steepest at peak, where half the work
 * is done.
 */
const share = (at: number) => logistic(at, peak, 11);
const periods = 20;

/** Of the shapes, in their order. */
const colors = ['teal', 'amb', 'red', 'mute'] as const;

export function SCurve() {
  return (
    <Figure
      height={210}
      title="SLOW START, STEEP MIDDLE, FLAT END"
      label="An S-curve of cumulative progress over its histogram by period, whose highest bar lies just after the middle of the duration."
    >
      {Array.from({ length: periods }, (_, period) => {
        // The gain within one period, enlarged 3.4 times since the bare gains would be very low.
        // The eleventh period, from 0.50 to 0.55, contains the peak of 0.52 and gains about 0.137,
        // which gives a bar some 63 high in a plot of 136.
        const h = (share((period + 1) / periods) - share(period / periods)) * plot.h * 3.4;
        // A period is 580 / 20 = 29 wide. Starting 1 to the right and drawing 27 leaves a gap of 2
        // between neighbours.
        const x = plot.x + (period * plot.w) / periods + 1;
        return <Bar key={x} x={x} y={foot - h} w={plot.w / periods - 2} h={h} fill="#D7E2EA" rx={1} />;
      })}
      <Axes {...plot} />
      <Curve points={sampled(40, (at) => [plot.x + at * plot.w, foot - share(at) * plot.h])} color="teal" width={2.8} />
      <Line
        from={[plot.x + peak * plot.w, plot.y]}
        to={[plot.x + peak * plot.w, foot]}
        color="red"
        width={1.5}
        dashes="4 3"
      />
      <T x={plot.x + peak * plot.w - 10} y={52} as="k" anchor="end">
        busiest month
      </T>
      <T x={plot.x + peak * plot.w - 10} y={67} as="s" anchor="end">
        usually 50% to 65% through the job
      </T>
      <T x={130} y={164} as="s" anchor="middle">
        toe
      </T>
      <T x={386} y={109} as="s">
        rise
      </T>
      <T x={560} y={62} as="s" anchor="middle">
        shoulder
      </T>
      <T x={54} y={plot.y + 8} as="s" anchor="end">
        100%
      </T>
      <T x={54} y={foot} as="s" anchor="end">
        0%
      </T>
      <T x={plot.x + plot.w / 2} y={foot + 12} as="s" anchor="middle">
        elapsed duration →
      </T>
      <Box x={656} y={40} w={128} h={136} />
      <T x={720} y={60} as="k" anchor="middle">
        SHAPES
      </T>
      {shapes.map(({ name, earned }, row) => {
        // Rows lie at 90, 114, 138 and 162, within a box that ends at 176. Colours are matched to
        // shapes by position, so a further shape would need a colour and more room.
        const y = 90 + 24 * row;
        return (
          <g key={name}>
            <Curve points={sampled(16, (at) => [666 + 20 * at, y - 14 * earned(at)])} color={colors[row]} width={2} />
            <T x={694} y={y - 3} as="s">
              {name}
            </T>
          </g>
        );
      })}
      <T x={400} y={204} as="k" anchor="middle">
        A peak in the last months means trouble: the hard part has been put off.
      </T>
    </Figure>
  );
}
