/*
 * Draws a lopsided bell of simulated finish dates with three percentile markers, and a panel on
 * merge bias beside it. No simulation runs: the bell is a formula, evaluated once when the module
 * loads. The bars get their colours from the running total of that formula, whereas the markers
 * and their months are entered by hand. A change to the shape therefore recolours the bars but
 * leaves the markers where they were.
 */
import { sum } from '../../../src/basics/numbers';
import { Bar, Box, Figure, type Ink, Line, Lines, T } from '../kit';

const plot = { x: 60, y: 54, w: 540, h: 130 };
const floor = plot.y + plot.h;
const slot = plot.w / 34;

/** How often each of 34 equal spans of time holds the finish, relative to the most frequent: late finishes spread wider. */
const densities = Array.from({ length: 34 }, (_, place) => {
  // Distance of the middle of the span from the peak, which lies at 0.36 of the width. For place
  // 12 it is 12.5 / 34 - 0.36, about 0.008, so that bar is the tallest.
  const beyond = (place + 0.5) / 34 - 0.36;
  // Two half bells joined at the peak, where both equal 1, so there is no step. The width is 0.13
  // before it and 0.24 after it, which makes the long tail on the right.
  return Math.exp(-(beyond ** 2) / (2 * (beyond < 0 ? 0.13 : 0.24) ** 2));
});

/**
 * The field at is a share of the plot width, not of the runs. The values fit the bell: half of its
 * area lies left of about 0.43, and 80 percent left of about 0.60.
 */
const markers: { name: string; at: number; month: number; color: Ink }[] = [
  { name: 'P50', at: 0.42, month: 26, color: 'grn' },
  { name: 'P80', at: 0.6, month: 29, color: 'amb' },
  { name: 'P90', at: 0.7, month: 31, color: 'red' },
];
const xOf = (share: number) => plot.x + share * plot.w;

/** By the share of all runs that have finished by the end of the span. */
function colorOf(place: number): Ink {
  // The slice includes the bar itself, so a bar that crosses a limit takes the later colour.
  // Places 0 to 13 come out green, 14 to 19 amber and the rest red.
  const finished = sum(densities.slice(0, place + 1)) / sum(densities);
  return finished <= 0.5 ? 'grn' : finished <= 0.8 ? 'amb' : 'red';
}

export function MonteCarlo() {
  return (
    <Figure
      height={212}
      title="A SIMULATION GIVES A SPREAD OF FINISH DATES, NOT ONE DATE"
      label="A bell of simulated finish dates. Half of the runs finish by month 26, 80 percent by month 29 and 90 percent by month 31; the contingency is the time from the first to the second."
    >
      <g opacity={0.5}>
        {densities.map((density, place) => {
          // The factor 0.92 keeps the tallest bar just under 120 of the 130 available.
          const h = density * plot.h * 0.92;
          return (
            <Bar
              key={density}
              x={plot.x + place * slot + 1}
              y={floor - h}
              w={slot - 2}
              h={h}
              fill={colorOf(place)}
              rx={1}
            />
          );
        })}
      </g>
      <Line from={[plot.x, floor]} to={[plot.x + plot.w, floor]} />
      {markers.map(({ name, at, month, color }) => (
        <g key={name}>
          <Line from={[xOf(at), plot.y - 10]} to={[xOf(at), floor]} color={color} width={2} />
          <T x={xOf(at)} y={plot.y - 14} as="k" anchor="middle">
            {name}
          </T>
          <T x={xOf(at)} y={floor + 16} as="s" anchor="middle">
            {month}
          </T>
        </g>
      ))}
      <T x={xOf(0.42) - 14} y={floor + 16} as="s" anchor="end">
        finished by month
      </T>
      <Line from={[xOf(0.42), 60]} to={[xOf(0.6), 60]} color="navy" width={5} />
      <T x={xOf(0.51)} y={54} as="k" anchor="middle">
        contingency
      </T>

      <Box x={616} y={54} w={168} h={130} />
      <T x={700} y={74} as="k" anchor="middle">
        MERGE BIAS
      </T>
      <Lines
        x={628}
        y={94}
        lines={['Four paths end at one', 'milestone. Each has an', '80% chance to be on time,', 'all four 0.8⁴ = 41%.']}
      />
      <Lines x={628} y={158} as="s" lines={['A single CPM run', 'hides this.']} />
    </Figure>
  );
}
