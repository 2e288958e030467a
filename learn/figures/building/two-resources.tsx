/*
 * Draws two boxes side by side, one for the resource that measures work and one for the resource
 * that carries money, over a note on why a single one cannot do both. The boxes share one layout
 * and differ only in the entries of the list.
 */
import { Box, Figure, Lines, Note, T } from '../kit';

/**
 * Each colour is used twice, plain for the border and with -lt added for the fill, so an entry
 * needs a colour that exists in both forms. The const assertion keeps the names literal for that.
 */
const resources = [
  {
    head: 'First resource: weightage',
    type: 'type Labour, unit price 1.00',
    lines: [
      'Its units are the weight of the activity.',
      'Percent complete by labour units is the',
      'weighted progress, without the money.',
    ],
    color: 'teal',
  },
  {
    head: 'Second resource: cost',
    type: 'type Material, price at the contract rate',
    lines: [
      'It holds contract value, milestones and cash flow.',
      'A commercial change alters this side only;',
      'progress is measured as before.',
    ],
    color: 'grn',
  },
] as const;

export function TwoResources() {
  return (
    <Figure
      height={214}
      title="ONE RESOURCE MEASURES THE WORK, ANOTHER CARRIES THE MONEY"
      label="Each activity has a weightage resource at a unit price of 1.00 for progress and a cost resource at the contract rate for money."
    >
      {resources.map(({ head, type, lines, color }, place) => {
        // Gives 40 and 410. Boxes 350 wide end at 390 and 760, so they keep a gap of 20 and line
        // up with the note below. The three text lines fall at 99, 115 and 131, inside a box that
        // ends at 150.
        const x = 40 + 370 * place;
        return (
          <g key={head}>
            <Box x={x} y={34} w={350} h={116} stroke={color} fill={`${color}-lt`} />
            <T x={x + 16} y={57} as="k">
              {head}
            </T>
            <T x={x + 16} y={74} as="s">
              {type}
            </T>
            <Lines x={x + 16} y={99} step={16} lines={lines} />
          </g>
        );
      })}
      <Note
        x={40}
        y={162}
        w={720}
        h={44}
        color="amb"
        head="An advance payment: money on the first day, and no work"
        lines={['Milestones, too, can fall on a day without work. One resource cannot show both.']}
      />
    </Figure>
  );
}
