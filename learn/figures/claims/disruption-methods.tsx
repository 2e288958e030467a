/*
 * Ranks six ways of proving disruption as horizontal bars, the most reliable on top. The array
 * order gives the printed rank, while the score gives the length of the bar, so the two have to be
 * kept in step by hand. The text on the basis of a method starts just after its bar and moves with
 * the score.
 */
import { Bar, Figure, type Ink, Note, T } from '../kit';

/**
 * Scores are drawn, never printed. The longest text stands beside the shortest bar, where there is
 * most room.
 */
const methods: { name: string; score: number; color: Ink; basis: string }[] = [
  { name: 'Measured mile', score: 100, color: 'grn', basis: 'an undisturbed stretch of this job' },
  { name: 'Earned value or baseline', score: 80, color: 'teal', basis: 'the productivity in your own plan' },
  { name: 'Comparable work', score: 60, color: 'amb', basis: 'the same kind of work on other jobs' },
  { name: 'Industry studies', score: 42, color: 'amb', basis: 'published factors for any job' },
  { name: 'Modified total cost', score: 26, color: 'red', basis: 'total cost less your own failings' },
  { name: 'Total cost', score: 14, color: 'red', basis: 'what it cost less what you tendered: the last resort' },
];

export function DisruptionMethods() {
  return (
    <Figure
      height={286}
      title="THE CLOSER THE COMPARISON TO YOUR OWN SITE, THE BETTER THE PROOF"
      label="Six methods of AACE recommended practice 25R-03 for proving disruption, ranked by reliability from the measured mile down to total cost."
    >
      {methods.map(({ name, score, color, basis }, place) => {
        const y = 36 + 32 * place;
        // A score of 100 gives a bar of 310 that ends at 540, with its text at 548; a score of 14
        // ends at 273.4.
        return (
          <g key={name}>
            <T x={26} y={y + 13} as="k">
              {place + 1} {name}
            </T>
            <Bar x={230} y={y} w={3.1 * score} h={18} fill={color} />
            <T x={238 + 3.1 * score} y={y + 13} as="s">
              {basis}
            </T>
          </g>
        );
      })}
      <Note
        x={26}
        y={232}
        w={748}
        h={46}
        color="navy"
        head="The records you start in the first week decide the claim"
        lines={[
          'Man-hours by activity and area, installed quantities, allocation sheets, dated photos, constraint logs',
        ]}
      />
    </Figure>
  );
}
