/*
 * Shows the four combinations of a schedule index and a cost index as a grid of cards, with a
 * reading and a response in each. The place in the array decides the cell, so the order of the
 * entries is what puts behind on the left and under budget on top. An index of exactly 1 belongs
 * to none of the cards.
 */
import { Card, Figure, type Ink, Lines, T } from '../kit';

/** Behind on the left, ahead on the right; under budget above, over budget below. */
const quadrants: { indices: string; color: Ink; reading: string; response: [string, string] }[] = [
  {
    indices: 'SPI < 1 and CPI > 1',
    color: 'amb',
    reading: 'Behind, and under budget',
    response: ['Probably too few people on site.', 'What you have saved can pay for more.'],
  },
  {
    indices: 'SPI > 1 and CPI > 1',
    color: 'grn',
    reading: 'Ahead, and under budget',
    response: ['A good team, or overstated progress.', 'Go and look before you report it.'],
  },
  {
    indices: 'SPI < 1 and CPI < 1',
    color: 'red',
    reading: 'Behind, and over budget',
    response: ['Poor productivity, rework or disruption.', 'Find out which before you add people.'],
  },
  {
    indices: 'SPI > 1 and CPI < 1',
    color: 'vio',
    reading: 'Ahead, and over budget',
    response: ['You are buying time with overtime.', 'Fine, if somebody decided to.'],
  },
];

export function Quadrants() {
  return (
    <Figure
      height={250}
      title="TWO INDICES TOGETHER TELL YOU WHAT TO DO NEXT"
      label="Four cards, one for each combination of a schedule index and a cost index above or below 1, with its likely cause and the response."
    >
      {quadrants.map(({ indices, color, reading, response }, place) => {
        // Cards of 300 start at 96 and 404, which leaves a gap of 8 around the centre line at 400.
        const x = place % 2 ? 404 : 96;
        // The first two entries, both with CPI > 1, form the upper row. Swapping the second and
        // third would break both axes at once.
        const y = place < 2 ? 36 : 134;
        return (
          <g key={indices}>
            <Card x={x} y={y} w={300} h={90} color={color} strip="top" thick={5} />
            <T x={x + 14} y={y + 24} as="k">
              {indices}
            </T>
            <T x={x + 14} y={y + 41} as="s">
              {reading}
            </T>
            <Lines x={x + 14} y={y + 62} lines={response} />
          </g>
        );
      })}
      <T x={400} y={242} as="k" anchor="middle">
        Behind and under budget alarms people most, and is the easiest to put right.
      </T>
    </Figure>
  );
}
