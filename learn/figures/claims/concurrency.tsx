/*
 * Draws two overlapping delays on one time scale and, under them, the conditions that make an
 * overlap count as concurrent. One month is 150 wide, so May starts at 200, June at 350 and July
 * at 500. Bars, shading, dashed edges and captions repeat these positions as literals and have to
 * move together.
 */
import { Bar, Box, Figure, Line, T } from '../kit';

/**
 * The closing sentence of the figure speaks of "the second", the entry about being critical, so
 * the order matters.
 */
const conditions = [
  'Both events did delay work.',
  'Both were critical.',
  'Their effects overlapped, not only their dates.',
  'Each alone would have been enough.',
];

export function Concurrency() {
  return (
    <Figure
      height={266}
      title="CONCURRENT DELAY IS JUDGED PERIOD BY PERIOD"
      label="The employer delays the project in May and June, the contractor in June and July. May earns time and money, June time only, July nothing."
    >
      <T x={26} y={57} as="k">
        Employer’s delay
      </T>
      <Bar x={200} y={42} w={300} h={22} fill="grn" />
      <T x={26} y={89} as="k">
        Contractor’s delay
      </T>
      <Bar x={350} y={74} w={300} h={22} fill="red" />
      <g opacity={0.16}>
        <Bar x={350} y={30} w={150} h={78} fill="vio" rx={0} />
      </g>
      {[350, 500].map((x) => (
        <Line key={x} from={[x, 30]} to={[x, 108]} color="vio" dashes="4 3" />
      ))}
      {/* Beside the overlap, whose edge would cross them. */}
      <T x={275} y={57} as="l" anchor="middle">
        1 May to 30 June
      </T>
      <T x={575} y={89} as="l" anchor="middle">
        1 June to 31 July
      </T>
      <T x={275} y={124} as="s" anchor="middle">
        time and money
      </T>
      <T x={425} y={124} as="k" anchor="middle">
        time, no money
      </T>
      <T x={575} y={124} as="s" anchor="middle">
        nothing
      </T>

      <T x={26} y={152} as="k">
        It is concurrent only if all four hold:
      </T>
      {conditions.map((condition, place) => {
        // Two boxes of 368 with a gap of 12 fill the width from 26 to 774.
        const x = place % 2 ? 406 : 26;
        // Two rows are provided for, so a fifth condition would be drawn over the third.
        const y = place < 2 ? 164 : 204;
        return (
          <g key={condition}>
            <Box x={x} y={y} w={368} h={32} />
            <T x={x + 14} y={y + 20}>
              {place + 1}. {condition}
            </T>
          </g>
        );
      })}
      <T x={400} y={258} as="s" anchor="middle">
        Most claims of concurrency fail at the second: the employer’s event had float.
      </T>
    </Figure>
  );
}
