/*
 * Draws a two-level tree, with the whole substation on top and its deliverables in a row below,
 * each joined to it by an angled connector. The boxes and the sum at the foot are both built from
 * `branches`.
 */
import { Box, Curve, Figure, type Ink, Line, T } from '../kit';

/**
 * The shares must add up to 100, because the total in the drawing is fixed text and is not
 * computed: 32 + 41 + 14 + 13 = 100. The label repeats these numbers too.
 */
const branches: { name: string; share: number; color: Ink }[] = [
  { name: 'Civil works', share: 32, color: 'teal' },
  { name: 'GIS and equipment', share: 41, color: 'grn' },
  { name: 'Protection and control', share: 14, color: 'amb' },
  { name: 'Testing, commissioning', share: 13, color: 'vio' },
];

export function WbsTree() {
  return (
    <Figure
      height={200}
      title="DELIVERABLES THAT ADD UP TO THE WHOLE, AND TO NOTHING ELSE"
      label="A substation is broken into four deliverables, whose shares of 32, 41, 14 and 13 percent add up to exactly 100."
    >
      {branches.map(({ name, share, color }, place) => {
        // Boxes are 172 wide with gaps of 20, so four of them reach from 30 to 778. x + 86 is the
        // middle of a box, where its connector comes down after leaving the root at (400, 66) and
        // turning at y = 81.
        const x = 30 + 192 * place;
        return (
          <g key={name}>
            <Curve
              points={[
                [400, 66],
                [400, 81],
                [x + 86, 81],
                [x + 86, 96],
              ]}
              color="rule"
              width={1.4}
            />
            <Box x={x} y={96} w={172} h={40} stroke={color} />
            <T x={x + 86} y={113} as="k" anchor="middle">
              {name}
            </T>
            <T x={x + 86} y={128} as="s" anchor="middle">
              {share}%
            </T>
          </g>
        );
      })}
      <Box x={300} y={32} w={200} h={34} stroke="navy" fill="navy-lt" />
      <T x={400} y={46} as="k" anchor="middle">
        220/33 kV substation
      </T>
      <T x={400} y={60} as="s" anchor="middle">
        100%
      </T>
      <Line from={[30, 152]} to={[770, 152]} dashes="3 3" />
      <T x={400} y={172} as="k" anchor="middle">
        {branches.map(({ share }) => share).join(' + ')} = 100
      </T>
      <T x={400} y={190} as="s" anchor="middle">
        Less than 100% leaves scope out of the plan; more than 100% counts the same progress twice.
      </T>
    </Figure>
  );
}
