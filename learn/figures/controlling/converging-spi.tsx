/*
 * Contrasts two schedule indices on a late project: one climbs back to 1.00 by the end, the other
 * stays low. The curves come from two formulas, not from project data. Both pass through curveOf,
 * and the reference line and its labels use the same heightOf, so they move with the scale.
 */
import { sampled } from '../../pieces/curves';
import { Axes, Box, Curve, Figure, Line, Lines, T } from '../kit';

const plot = { x: 70, y: 40, w: 430, h: 130 };
/**
 * SVG y grows downwards, hence the subtraction. Index 0 lies on the axis at 170 and index 1 at 170
 * - 97.5 = 72.5, with room above for the label.
 */
const heightOf = (index: number) => plot.y + plot.h - 0.75 * index * plot.h;

/** An index over the elapsed share of the project. */
function curveOf(indexAt: (elapsed: number) => number): [number, number][] {
  return sampled(30, (elapsed) => [plot.x + elapsed * plot.w, heightOf(indexAt(elapsed))]);
}

/**
 * SPI follows 0.72 + 0.28 * elapsed ** 2.6: 0.72 at the start, about 0.77 halfway and 1.00 at the
 * end. SPI(t) slips from 0.74 to 0.72.
 */
export function ConvergingSpi() {
  const end = plot.x + plot.w;
  return (
    <Figure
      height={200}
      title="HOWEVER LATE THE PROJECT, SPI ENDS AT 1.00"
      label="On a late project, SPI climbs back to 1.00 by completion, while the time-based SPI(t) stays near 0.72."
    >
      <Axes {...plot} />
      <Line from={[plot.x, heightOf(1)]} to={[end, heightOf(1)]} dashes="4 3" />
      <T x={plot.x - 6} y={heightOf(1) + 4} as="s" anchor="end">
        1.00
      </T>
      <Curve points={curveOf((elapsed) => 0.74 - 0.02 * elapsed)} color="grn" />
      <Curve points={curveOf((elapsed) => 0.72 + 0.28 * elapsed ** 2.6)} color="red" />
      <T x={end - 4} y={heightOf(1) - 8} as="k" anchor="end">
        SPI → 1.00
      </T>
      <T x={end - 4} y={heightOf(0.72) + 18} as="k" anchor="end">
        SPI(t) still shows the delay
      </T>
      <T x={plot.x + plot.w / 2} y={186} as="s" anchor="middle">
        elapsed duration →
      </T>

      <Box x={540} y={46} w={244} h={120} stroke="navy" fill="navy-lt" />
      <T x={556} y={68} as="k">
        On the last day
      </T>
      <Lines x={556} y={86} as="s" lines={['EV = PV = BAC', 'SPI = BAC / BAC = 1.00', 'SV = BAC − BAC = 0']} />
      <Lines x={556} y={136} lines={['So a project half a year late', 'still ends with a perfect SPI.']} />
    </Figure>
  );
}
