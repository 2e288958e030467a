/*
 * Draws one row for each relationship type, with activity A fixed and activity B moved to where
 * the link puts it. An amber line through both bars marks the two ends that are tied. The
 * positions in `types` are view-box units rather than days, and `meet` has to equal one end of A
 * and one end of B: for FS, A ends and B starts at 180, while for SF, A starts and B ends at 60.
 */
import { Bar, Figure, Line, T } from '../kit';

/** The first activity runs from 60 to 180; `meet` is where the named ends of the two stand one above the other. */
const types = [
  {
    code: 'FS',
    from: 180,
    to: 300,
    meet: 180,
    color: 'teal',
    rule: 'B cannot start until A has finished.',
    use: '90% of links',
  },
  {
    code: 'SS',
    from: 60,
    to: 120,
    meet: 60,
    color: 'grn',
    rule: 'B cannot start until A has started.',
    use: 'for overlaps',
  },
  {
    code: 'FF',
    from: 120,
    to: 180,
    meet: 180,
    color: 'grn',
    rule: 'B cannot finish until A has finished.',
    use: 'for overlaps',
  },
  {
    code: 'SF',
    from: 20,
    to: 60,
    meet: 60,
    color: 'red',
    rule: 'B cannot finish until A has started.',
    use: 'seldom used',
  },
] as const;

export function RelationshipTypes() {
  return (
    <Figure
      height={238}
      title="FOUR WAYS TO TIE ACTIVITY B TO ACTIVITY A"
      label="Finish to start, start to start, finish to finish and start to finish, each with the ends of two bars that it ties together."
    >
      {types.map(({ code, from, to, meet, color, rule, use }, place) => {
        // Rows are 42 apart, at 36, 78, 120 and 162. A is 16 high and B begins 17 below the top of
        // A, so the pair ends at y + 33 and the amber line stands out by 2 at either end. The last
        // line ends at 197, clear of the rule at 212.
        const y = 36 + 42 * place;
        return (
          <g key={code}>
            <T x={20} y={y + 12} as="k">
              {code}
            </T>
            <Bar x={60} y={y} w={120} h={16} fill="navy">
              A
            </Bar>
            <Bar x={from} y={y + 17} w={to - from} h={16} fill={color}>
              B
            </Bar>
            <Line from={[meet, y - 2]} to={[meet, y + 35]} color="amb" width={2} />
            <T x={360} y={y + 20}>
              {rule}
            </T>
            <T x={690} y={y + 20} as="s">
              {use}
            </T>
          </g>
        );
      })}
      <Line from={[20, 212]} to={[780, 212]} />
      <T x={400} y={229} as="k" anchor="middle">
        Where one crew follows another, only SS and FF together hold both of its ends.
      </T>
    </Figure>
  );
}
