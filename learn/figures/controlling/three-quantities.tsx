/*
 * Explains planned value, earned value and actual cost with one finished activity that cost more
 * than its budget. Two constants feed the bars, their labels and the sentences of the note, so the
 * amounts agree wherever they appear. The rows come from one array, whose example field ties each
 * quantity to the budget or to the cost.
 */
import { money } from '../../pieces/numbers';
import { Bar, Figure, type Ink, Note, T } from '../kit';

/** What an activity that is finished and overspent shows, in AED. */
const budget = 100_000;
/**
 * Has to stay above the budget: the note speaks of overspending and prints the difference, here
 * 60,000. It also sets the scale of the bars.
 */
const cost = 160_000;

interface Quantity {
  short: string;
  color: Ink;
  name: string;
  older: string;
  measures: string;
  source: string;
  /**
   * An amount in AED, used for both the length and the label of the bar. PV and EV share the
   * budget because the activity is finished, so the work planned and the work done are the same.
   */
  example: number;
}

const quantities: Quantity[] = [
  {
    short: 'PV',
    color: 'navy',
    name: 'Planned value',
    older: 'BCWS',
    measures: 'The budget of the work that should be done by today.',
    source: 'From the baseline',
    example: budget,
  },
  {
    short: 'EV',
    color: 'grn',
    name: 'Earned value',
    older: 'BCWP',
    measures: 'The budget of the work that is done, whatever it has cost.',
    source: 'From the progress measured on site',
    example: budget,
  },
  {
    short: 'AC',
    color: 'red',
    name: 'Actual cost',
    older: 'ACWP',
    measures: 'What the work done has cost: wages, materials, hired plant.',
    source: 'From the accounts',
    example: cost,
  },
];

export function ThreeQuantities() {
  return (
    <Figure
      height={250}
      title="EARNED VALUE IS MEASURED AT BUDGET, NEVER AT COST"
      label="Planned value, earned value and actual cost, and why cost booked as earned value makes the cost index useless."
    >
      {quantities.map(({ short, color, name, older, measures, source, example }, place) => {
        // Rows start at 34, 80 and 126, and the last ends at 162, above the note at 180.
        const y = 34 + 46 * place;
        // The cost fills the full 144 and ends at 760, level with the note; the budget gets 144 *
        // 100,000 / 160,000 = 90. The true CPI here is 100,000 / 160,000 = 0.625, and it becomes
        // 1.00 when the cost is booked as EV.
        return (
          <g key={short}>
            <Bar x={40} y={y} w={54} h={36} fill={color}>
              {short}
            </Bar>
            <T x={106} y={y + 15} as="k">
              {name}
            </T>
            <T x={106} y={y + 30} as="s">
              {older}
            </T>
            <T x={230} y={y + 15}>
              {measures}
            </T>
            <T x={230} y={y + 30} as="s">
              {source}
            </T>
            <Bar x={616} y={y + 8} w={(144 * example) / cost} h={20} fill={color}>
              {money(example)}
            </Bar>
          </g>
        );
      })}
      <Note
        x={40}
        y={180}
        w={720}
        h={62}
        color="red"
        head="Overspending earns nothing"
        as="b"
        lines={[
          `The bars show a finished activity with a budget of AED ${money(budget)} that cost AED ${money(cost)}. It has earned ${money(budget)}.`,
          `The other ${money(cost - budget)} belong in AC alone. Book them as EV too, and the cost index (CPI) is stuck at 1.00.`,
        ]}
      />
    </Figure>
  );
}
