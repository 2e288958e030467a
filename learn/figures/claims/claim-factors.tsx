/*
 * Draws a ranked list of what decides a claim. The array order is the ranking: the index gives
 * both the printed number and the height of the row. The component takes no props and keeps no
 * state, so the figure changes only with the array or the fixed coordinates.
 */
import { Dot, Figure, type Ink, labelOn, Note, T } from '../kit';

/**
 * Heaviest factor first. The note under the list says that the analysis comes fifth, so moving an
 * entry past it means rewriting that heading too.
 */
const factors: { name: string; color: Ink; why: string }[] = [
  {
    name: 'Valid notice, in time',
    color: 'red',
    why: 'A condition precedent. Claims fail here first, and for good.',
  },
  { name: 'Records made at the time', color: 'red', why: 'Nobody can make them afterwards.' },
  { name: 'Proof of cause', color: 'amb', why: 'That the event moved completion, and did not merely happen.' },
  { name: 'An accepted baseline', color: 'amb', why: 'Without one, every comparison can be disputed.' },
  { name: 'The method of analysis', color: 'teal', why: 'One that fits your records, with its weak points shown.' },
  { name: 'Amounts with receipts', color: 'teal', why: 'Actual cost from the accounts, where others use a formula.' },
  { name: 'Clear presentation', color: 'mute', why: 'What the assessor cannot follow will not be awarded.' },
];

export function ClaimFactors() {
  return (
    <Figure
      height={302}
      title="WHAT DECIDES A CLAIM, IN ORDER OF WEIGHT"
      label="Seven factors that decide a claim, from timely notice and records down to the method of analysis, the amounts and the presentation."
    >
      {factors.map(({ name, color, why }, place) => {
        // The seventh dot sits at 47 + 30 * 6 = 227 and ends at 240, just above the note at 250.
        // An eighth row would run into it.
        const y = 47 + 30 * place;
        return (
          <g key={name}>
            <Dot x={44} y={y} r={13} color={color} />
            <T x={44} y={y + 4} as={labelOn(color)} anchor="middle">
              {place + 1}
            </T>
            <T x={70} y={y + 4} as="k">
              {name}
            </T>
            <T x={300} y={y + 4}>
              {why}
            </T>
          </g>
        );
      })}
      <Note
        x={26}
        y={250}
        w={748}
        h={44}
        color="red"
        head="The analysis only comes fifth"
        lines={['The dearest expert report cannot save a claim whose notice was missed in month 4.']}
      />
    </Figure>
  );
}
