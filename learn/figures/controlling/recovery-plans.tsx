/*
 * Compares three kinds of new programme in columns that share one layout: what triggers it, what
 * happens to the completion date and who pays. The captions are written in the component and the
 * answers come from the array, so the same question stands at the same height in each card. The
 * note below adds the order of steps to take before accelerating.
 */
import { Card, Figure, type Ink, Note, T } from '../kit';

/**
 * The field date holds a phrase about the completion date, not a date. The payer is printed after
 * "Pays: ", hence the lower case.
 */
const plans: { name: string; color: Ink; trigger: string; date: string; payer: string }[] = [
  {
    name: 'Recovery schedule',
    color: 'red',
    trigger: 'The contractor’s own delay',
    date: 'Stays where the contract has it',
    payer: 'the contractor',
  },
  {
    name: 'Revised baseline',
    color: 'grn',
    trigger: 'An approved variation or extension',
    date: 'Moves to the newly approved one',
    payer: 'settled with the change',
  },
  {
    name: 'Acceleration plan',
    color: 'amb',
    trigger: 'The client’s instruction',
    date: 'Often earlier than the forecast',
    payer: 'the client who ordered it',
  },
];

export function RecoveryPlans() {
  return (
    <Figure
      height={228}
      title="THREE NEW PROGRAMMES, AND WHO PAYS FOR EACH"
      label="Recovery schedule, revised baseline and acceleration plan, compared by what triggers them, what happens to the completion date and who pays."
    >
      {plans.map(({ name, color, trigger, date, payer }, place) => {
        // The cards start at 26, 280 and 534, and the last ends at 774, level with the note. A
        // fourth would start at 788, beyond that edge, so it needs narrower cards.
        const x = 26 + 254 * place;
        return (
          <g key={name}>
            <Card x={x} y={34} w={240} h={128} color={color} strip="top" thick={6} />
            <T x={x + 120} y={58} as="k" anchor="middle">
              {name}
            </T>
            <T x={x + 16} y={78} as="s">
              Trigger
            </T>
            <T x={x + 16} y={92}>
              {trigger}
            </T>
            <T x={x + 16} y={112} as="s">
              Completion date
            </T>
            <T x={x + 16} y={126}>
              {date}
            </T>
            <T x={x + 16} y={148} as="s">
              Pays: {payer}
            </T>
          </g>
        );
      })}
      <Note
        x={26}
        y={174}
        w={748}
        h={46}
        color="red"
        head="The client wants it faster? Notify, price, reserve your rights, then accelerate."
        lines={['Accelerate first, and it was your own decision, at your own cost.']}
      />
    </Figure>
  );
}
