/*
 * Shows the same chain twice: above the dashed line with its float still unused, below it after
 * the first activity has taken all of it. Both rows are drawn from `chain` and `float`, while the
 * sentences that name P, Q and R are fixed text and have to follow any change of the names.
 */
import { Bar, Figure, Line, T } from '../kit';

/**
 * Order matters: the activity at place 0 is the one that overruns and turns amber, and those after
 * it turn red with no float left. The length serves as the wrong sum in the text, 6 × 3 = 18 days.
 */
const chain = ['P', 'Q', 'R'];
const float = 6;

export function FloatChain() {
  return (
    <Figure
      height={198}
      title="A CHAIN HAS ONE FLOAT, AND THE FIRST TO NEED IT TAKES IT"
      label="Activities P, Q and R each show six days of total float. They are the same six days: when P uses them, Q and R have none."
    >
      {chain.map((name, place) => (
        <Bar key={name} x={60 + 150 * place} y={44} w={130} h={30} fill="teal">
          {name}: float {float} days
        </Bar>
      ))}
      <Bar x={510} y={44} w={132} h={30} fill="#E3E9EF" as="k">
        {float} days
      </Bar>
      <T x={652} y={63} as="s">
        shared by all
      </T>
      <T x={60} y={97}>
        Each activity shows {float} days of total float. They are the same {float} days, not {float * chain.length}.
      </T>
      <Line from={[60, 112]} to={[746, 112]} dashes="3 3" />
      <T x={400} y={139} as="s" anchor="end">
        P overruns and takes all {float} days:
      </T>
      {chain.map((name, place) => (
        <Bar key={name} x={410 + 118 * place} y={122} w={100} h={26} fill={place === 0 ? 'amb' : 'red'}>
          {place === 0 ? `${name}: +${float} days` : `${name}: float 0`}
        </Bar>
      ))}
      <T x={400} y={171} as="k" anchor="middle">
        Q and R have turned critical, and nobody has told their foremen.
      </T>
      <T x={400} y={189} as="s" anchor="middle">
        Free float is an activity’s own: use it, and no successor moves.
      </T>
    </Figure>
  );
}
