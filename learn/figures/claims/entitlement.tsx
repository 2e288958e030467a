/*
 * Shows what a delay earns, depending on who caused it. Two flags per category, for time and for
 * money, are turned by Mark into a tick or a cross beside the printed word. The rows run from full
 * entitlement down to none, and the note at the foot refers to the middle one by its position.
 */
import { Card, Figure, type Ink, Lines, Note, T } from '../kit';

/**
 * No category pays money without giving time. The causes are broken into lines by hand, one string
 * for each line.
 */
const categories: { name: string; color: Ink; by: string; time: boolean; money: boolean; causes: string[] }[] = [
  {
    name: 'Excusable, compensable',
    color: 'grn',
    by: 'caused by the employer',
    time: true,
    money: true,
    causes: ['Late access, late free-issue material,', 'variations, late approvals'],
  },
  {
    name: 'Excusable, not compensable',
    color: 'amb',
    by: 'caused by neither party',
    time: true,
    money: false,
    causes: ['Exceptional weather, epidemics,', 'public authorities that hold up work'],
  },
  {
    name: 'Not excusable',
    color: 'red',
    by: 'caused by the contractor',
    time: false,
    money: false,
    causes: ['Poor productivity, rework,', 'a subcontractor who fails'],
  },
];

/**
 * Returns a tspan because it sits inside the text of a T, before the word TIME or MONEY; SVG draws
 * a tspan only as part of a text element. Its colour does not depend on that of the card.
 */
function Mark({ isDue }: { isDue: boolean }) {
  return <tspan fill={isDue ? 'var(--grn)' : 'var(--red)'}>{isDue ? '✓' : '✗'}</tspan>;
}

export function Entitlement() {
  return (
    <Figure
      height={272}
      title="SOME DELAYS EARN TIME AND MONEY, SOME ONLY TIME, SOME NOTHING"
      label="Delays caused by the employer earn time and money, those caused by neither party earn time only, and those caused by the contractor earn neither."
    >
      {categories.map(({ name, color, by, time, money, causes }, place) => {
        // The last row starts at 158 and ends at 212, which leaves 12 above the note.
        const y = 34 + 62 * place;
        return (
          <g key={name}>
            <Card x={26} y={y} w={748} h={54} color={color} strip="left" thick={7} />
            <T x={48} y={y + 24} as="k">
              {name}
            </T>
            <T x={48} y={y + 40} as="s">
              {by}
            </T>
            <T x={330} y={y + 31} as="k" anchor="middle">
              <Mark isDue={time} /> TIME
            </T>
            <T x={410} y={y + 31} as="k" anchor="middle">
              <Mark isDue={money} /> MONEY
            </T>
            <Lines x={470} y={y + 24} step={16} lines={causes} />
          </g>
        );
      })}
      <Note
        x={26}
        y={224}
        w={748}
        h={40}
        color="vio"
        anchor="middle"
        head="People forget the middle one: a delay can be excused without being paid for."
      />
    </Figure>
  );
}
