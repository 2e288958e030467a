/*
 * Draws one row for each crew, with a bar for each day it works, so that a larger crew shows as a
 * shorter row. The man-hours under the rows are worked out from the first crew alone and stated
 * for both.
 */
import { Bar, Figure, Line, T } from '../kit';

const hoursPerDay = 10;
/**
 * People times days must be the same in each row, here 4 × 6 = 8 × 3 = 24, which ten hours a day
 * turn into 240 man-hours. `people` is also the React key, so no two crews may be equally large.
 */
const crews = [
  { people: 4, days: 6, y: 44, color: 'teal' },
  { people: 8, days: 3, y: 110, color: 'grn' },
] as const;
const [{ people, days }] = crews;

export function Effort() {
  return (
    <Figure
      height={205}
      title="THE WORK FIXES THE EFFORT, THE CREW SETS THE DURATION"
      label="Four people need six days for the same 240 man-hours that eight people do in three."
    >
      {crews.map(({ people, days, y, color }) => (
        <g key={people}>
          <T x={40} y={y + 14} as="k">
            {people} people
          </T>
          <T x={40} y={y + 29} as="s">
            {hoursPerDay} hours a day each
          </T>
          {Array.from({ length: days }, (_, place) => `Day ${place + 1}`).map((day, place) => (
            <Bar key={day} x={200 + 84 * place} y={y} w={78} h={34} fill={color}>
              {day}
            </Bar>
          ))}
          <T x={204 + 84 * days} y={y + 21} as="k">
            {days} days
          </T>
        </g>
      ))}
      <Line from={[40, 178]} to={[760, 178]} />
      <T x={40} y={196} as="k">
        {people * days * hoursPerDay} man-hours in both rows; only the crew differs.
      </T>
      <T x={430} y={196} as="s">
        No crew shortens curing or an HV withstand test.
      </T>
    </Figure>
  );
}
