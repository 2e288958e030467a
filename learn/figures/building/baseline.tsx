/*
 * Draws three baseline cards in a row, joined by plus signs, above two notes on when a new
 * baseline is justified. The cards come from the parts list, while the notes are placed by hand so
 * that the outer edges of both rows line up at 40 and 760.
 */
import { Card, Figure, Lines, Note, T } from '../kit';

/**
 * Listed from left to right. The const assertion keeps each colour a literal, not a plain string,
 * so it can be checked against the names that Card accepts.
 */
const parts = [
  { name: 'Scope baseline', lines: ['WBS and its dictionary,', 'scope statement'], color: 'vio' },
  { name: 'Schedule baseline', lines: ['dates and durations,', 'and the logic behind them'], color: 'teal' },
  { name: 'Cost baseline', lines: ['the budget month by month,', 'which is the PV curve'], color: 'grn' },
] as const;

export function Baseline() {
  return (
    <Figure
      height={186}
      title="SCOPE, SCHEDULE AND COST ARE FROZEN AT THE SAME MOMENT"
      label="The scope, schedule and cost baselines are fixed together. Only an agreed change moves them; being late does not."
    >
      {parts.map(({ name, lines, color }, place) => {
        // Gives 40, 290 and 540. Cards 220 wide leave gaps of 30, and x − 15 puts the plus sign in
        // the middle of the gap to the left, which is why the first card has none.
        const x = 40 + 250 * place;
        return (
          <g key={name}>
            {place > 0 && (
              <T x={x - 15} y={72} as="t" anchor="middle">
                +
              </T>
            )}
            <Card x={x} y={34} w={220} h={66} color={color} strip="left" thick={6} />
            <T x={x + 16} y={56} as="k">
              {name}
            </T>
            <Lines x={x + 16} y={73} as="s" lines={lines} />
          </g>
        );
      })}
      <Note
        x={40}
        y={116}
        w={430}
        h={62}
        color="grn"
        head="Good reasons for a new baseline, once agreed"
        lines={[
          'A variation, an extension of time, a cut in scope, an error.',
          'Keep every superseded version: the series is evidence.',
        ]}
      />
      <Note
        x={486}
        y={116}
        w={274}
        h={62}
        color="red"
        head="Being late is not one of them"
        lines={['A new baseline would then erase', 'the record that a claim needs.']}
      />
    </Figure>
  );
}
