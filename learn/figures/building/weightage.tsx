/*
 * Works out weighted progress for three activities and sets it against the plain mean. The table,
 * the bars, the formula and the spoken label all take their numbers from the activities list, so
 * they agree when a budget or a percentage is changed.
 */
import { sum } from '../../../src/basics/numbers';
import { money, num, pc } from '../../pieces/numbers';
import { Bar, Figure, Line, Note, T } from '../kit';

/**
 * Complete is a fraction from 0 to 1. The budgets must not add up to zero, since the total is a
 * divisor below.
 */
const activities = [
  { name: 'A', budget: 400_000, complete: 1 },
  { name: 'B', budget: 1_000_000, complete: 0.45 },
  { name: 'C', budget: 600_000, complete: 0.1 },
];
const total = sum(activities.map(({ budget }) => budget));
const earned = activities.map(({ budget, complete }) => budget * complete);
/**
 * 400,000 + 450,000 + 60,000 makes 910,000 earned of 2,000,000, or 45.5%.
 */
const weighted = sum(earned) / total;
/**
 * Ignores the budgets: (1 + 0.45 + 0.1) / 3 is about 51.7%, some 6 points above the weighted
 * figure, because the small activity A is finished. The sentence in the figure says too high,
 * which holds only while the mean is the larger.
 */
const mean = sum(activities.map(({ complete }) => complete)) / activities.length;

/** Where the columns of numbers end. */
const columns = [
  { x: 200, head: 'budget' },
  { x: 300, head: 'weightage' },
  { x: 400, head: '% complete' },
  { x: 500, head: 'earned' },
];

export function Weightage() {
  return (
    <Figure
      height={220}
      title="WEIGHTED PROGRESS IS EARNED VALUE, WRITTEN AS A PERCENTAGE"
      label={`Three activities earn ${money(sum(earned))} of a budget of ${money(total)}, which is a weighted progress of ${pc(weighted)}.`}
    >
      <T x={40} y={40} as="s">
        activity
      </T>
      {columns.map(({ x, head }) => (
        <T key={head} x={x} y={40} as="s" anchor="end">
          {head}
        </T>
      ))}
      <T x={520} y={40} as="s">
        weight, the earned part green
      </T>
      {activities.map(({ name, budget, complete }, row) => {
        // Rows stand at 64, 96 and 128, and the rule is fixed at 145, so a fourth activity would
        // run across it.
        const y = 64 + 32 * row;
        const weight = budget / total;
        // In the order of columns, which picks its cell by index; a new or moved column needs the
        // same change here.
        const cells = [money(budget), pc(weight, 0), pc(complete, 0), money(budget * complete)];
        // Full budgets share 240 units of width: 48, 120 and 72. The green bar is drawn second so
        // that it covers the earned part of the grey one, for B 54 of 120.
        return (
          <g key={name}>
            <T x={40} y={y} as="k">
              {name}
            </T>
            {columns.map(({ x, head }, column) => (
              <T key={head} x={x} y={y} anchor="end">
                {cells[column]}
              </T>
            ))}
            <Bar x={520} y={y - 12} w={240 * weight} h={15} fill="rule" />
            <Bar x={520} y={y - 12} w={240 * weight * complete} h={15} fill="grn" />
          </g>
        );
      })}
      <Line from={[40, 145]} to={[760, 145]} />
      <T x={40} y={166} as="k">
        Weighted: {money(sum(earned))} / {money(total)} = {pc(weighted)}
      </T>
      <T x={430} y={166} as="s">
        The plain mean, {pc(mean)}, is {num(100 * (mean - weighted), 0)} points too high.
      </T>
      <Note
        x={40}
        y={178}
        w={720}
        h={34}
        color="vio"
        anchor="middle"
        head="EV = weighted % × BAC, and so weighted % = EV / BAC"
      />
    </Figure>
  );
}
