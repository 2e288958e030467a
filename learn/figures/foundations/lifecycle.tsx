/*
 * Plots the leverage of planning as a falling curve over a row of phase boxes. Each phase is given
 * its position once, when the module loads, and the curve, the dots and the boxes all read that
 * position, which keeps a dot centred above its box.
 */
import { Box, Curve, Dot, Figure, Line, T } from '../kit';

/**
 * Boxes are 100 wide and start every 108 units, so x + 50 is the middle of a box. Leverage runs
 * from 0 at y = 118 to 1 at y = 44, and since y grows downwards it is subtracted: 0.95 lands at
 * 47.7 and 0.1 at 110.6. The order of the entries is the order on the page, and the first two get
 * the tinted boxes.
 */
const phases = [
  { name: 'Tender', leverage: 0.95, rating: 'highest' },
  { name: 'Award', leverage: 0.9, rating: 'highest' },
  { name: 'Eng. & proc.', leverage: 0.68, rating: 'high' },
  { name: 'Construction', leverage: 0.42, rating: 'medium' },
  { name: 'Test & comm.', leverage: 0.28, rating: 'medium' },
  { name: 'Close-out', leverage: 0.1, rating: 'low' },
].map((phase, place) => ({ ...phase, x: 60 + 108 * place, y: 118 - 74 * phase.leverage }));

export function Lifecycle() {
  return (
    <Figure
      height={205}
      title="THE LATER THE PHASE, THE LESS A PLAN CAN STILL CHANGE"
      label="The leverage of planning is highest at tender and award and lowest at close-out, while the planner’s workload grows."
    >
      <Line from={[48, 40]} to={[48, 120]} />
      <T x={42} y={45} as="s" anchor="end">
        high
      </T>
      <T x={39} y={80} as="s" anchor="middle" upright>
        leverage
      </T>
      <T x={42} y={122} as="s" anchor="end">
        low
      </T>
      <Curve points={phases.map(({ x, y }) => [x + 50, y])} color="red" width={2.5} />
      {phases.map(({ name, rating, x, y }, place) => (
        <g key={name}>
          <Dot x={x + 50} y={y} r={4} color="red" />
          <Box x={x} y={130} w={100} h={44} fill={place < 2 ? '#EAF2F6' : 'white'} />
          <T x={x + 50} y={149} as="k" anchor="middle">
            {name}
          </T>
          <T x={x + 50} y={165} as="s" anchor="middle">
            {rating}
          </T>
        </g>
      ))}
      <T x={400} y={194} as="s" anchor="middle">
        The planner’s workload runs the other way: it is heaviest when little can still be changed.
      </T>
    </Figure>
  );
}
