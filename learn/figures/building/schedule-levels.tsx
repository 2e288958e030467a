/*
 * Draws a pyramid of schedule levels, each a centred bar with its size on the left and its readers
 * on the right. Width, height on the page and level number all follow from the position in the
 * list, so the order of the entries is the content of the figure.
 */
import { Bar, Figure, Line, T } from '../kit';

/**
 * Runs from the coarsest level to the finest. The lines under the pyramid speak of levels 1 to 5
 * by number, so moving or inserting an entry means changing those texts and the title too.
 */
const levels = [
  { name: 'Project master', size: '10–25 lines', readers: 'board and client executives', color: 'navy' },
  { name: 'Summary', size: '50–150 lines', readers: 'project director', color: 'teal' },
  { name: 'Control, the baseline level', size: '800–5,000 lines', readers: 'project team', color: 'grn' },
  { name: 'Detail', size: 'as needed', readers: 'construction managers', color: 'amb' },
  { name: 'Short-interval look-ahead', size: 'as needed', readers: 'foremen and crews', color: 'vio' },
] as const;

export function ScheduleLevels() {
  return (
    <Figure
      height={278}
      title="ONE SCHEDULE, SEEN AT FIVE LEVELS OF DETAIL"
      label="A pyramid of five levels, from a project master of 10 to 25 lines for executives down to the look-ahead of the foremen."
    >
      {levels.map(({ name, size, readers, color }, place) => {
        // Widths grow from 160 to 520 in steps of 90. Half the width on either side of 400 keeps
        // the bars centred, and the side texts stand 10 beyond the edges, at 130 and 670 for the
        // widest.
        const w = 160 + 90 * place;
        // Steps of 38 with bars 32 high leave gaps of 6. The fifth bar ends at 216, above the line
        // at 232.
        const y = 32 + 38 * place;
        return (
          <g key={name}>
            <Bar x={400 - w / 2} y={y} w={w} h={32} fill={color}>
              Level {place + 1}: {name}
            </Bar>
            <T x={390 - w / 2} y={y + 20} as="s" anchor="end">
              {size}
            </T>
            <T x={410 + w / 2} y={y + 20} as="s">
              {readers}
            </T>
          </g>
        );
      })}
      <Line from={[60, 232]} to={[740, 232]} />
      <T x={400} y={251} as="k" anchor="middle">
        The contract rests on level 3: baseline, progress and delay analysis all use it.
      </T>
      <T x={400} y={269} as="s" anchor="middle">
        Levels 1 and 2 summarise it, levels 4 and 5 break it down. All five are the same data.
      </T>
    </Figure>
  );
}
