/*
 * Draws the same two activities twice, once for each scheduling setting, so that the two finishes
 * can be compared. Between the settings only the start of the remaining work on B changes; the
 * bars of A and the length of that work are the same. One red data date line runs through both
 * halves.
 */
import { Bar, Figure, Line, Lines, T } from '../kit';

/**
 * The two values of resumes carry the argument. 390 is where the rest of A ends (300 + 90), so B
 * waits for it; 300 is the data date itself, so B goes on at once. If the bars of A are moved,
 * these must follow.
 */
const settings = [
  {
    name: 'Retained logic',
    y: 40,
    color: 'teal',
    resumes: 390,
    notes: ['B waits until A has finished.', 'Later; safer for delay analysis.'],
  },
  {
    name: 'Progress override',
    y: 130,
    color: 'amb',
    resumes: 300,
    notes: ['B carries on, whatever A does.', 'Earlier; closer to what happens on site.'],
  },
] as const;

export function RetainedLogic() {
  return (
    <Figure
      height={216}
      title="THE SAME PROGRESS, TWO SETTINGS, TWO FINISH DATES"
      label="B has started before its predecessor A is finished. Under retained logic the rest of B waits for A; under progress override it does not, and ends earlier."
    >
      {settings.map(({ name, y, color, resumes, notes }) => {
        // 170 is the width of the remaining bar of B, drawn below with the same number. The ends
        // are 560 and 470, and the difference of 90 is exactly the remaining work on A.
        const end = resumes + 170;
        return (
          <g key={name}>
            <T x={40} y={y + 13} as="k">
              {name}
            </T>
            <Bar x={190} y={y} w={110} h={18} fill="navy">
              A done
            </Bar>
            <Bar x={300} y={y} w={90} h={18} fill="#B9C7D4" as="k">
              A remain
            </Bar>
            <Bar x={190} y={y + 24} w={70} h={18} fill="navy">
              B started
            </Bar>
            <Bar x={resumes} y={y + 24} w={170} h={18} fill={color}>
              B remaining
            </Bar>
            <Line from={[end, y - 6]} to={[end, y + 48]} color={color} width={2} dashes="3 2" />
            <Lines x={end + 10} y={y + 13} step={24} as="s" lines={notes} />
          </g>
        );
      })}
      <Line from={[300, 34]} to={[300, 178]} color="red" width={1.5} />
      <T x={308} y={110} as="s">
        data date
      </T>
      <Line from={[40, 188]} to={[760, 188]} />
      <T x={400} y={206} as="k" anchor="middle">
        Choose once and record it in the basis of schedule: a switch moves the finish, not the work.
      </T>
    </Figure>
  );
}
