/*
 * Lays out four methods of delay analysis as a grid of two by two cards. The position in the array
 * picks the cell, and the row carries meaning: looking ahead or looking back. The headings and the
 * words on the left are fixed text and stay put when the array is reordered. The collapsed
 * as-built method gets a line at the foot instead of a card.
 */
import { Card, Figure, type Ink, Lines, T } from '../kit';

/** The upper two look ahead, the lower two look back. */
const methods: { name: string; color: Ink; needs: string; verdict: string }[] = [
  {
    name: 'Impacted As-Planned',
    color: 'red',
    needs: 'MIP 3.6, needs only the baseline',
    verdict: 'often rejected',
  },
  {
    name: 'Time Impact Analysis',
    color: 'grn',
    needs: 'MIP 3.7, on an updated baseline',
    verdict: 'SCL 2017: preferred during works only',
  },
  {
    name: 'As-Planned versus As-Built',
    color: 'amb',
    needs: 'MIP 3.2, works without updates',
    verdict: 'takes more judgement',
  },
  {
    name: 'Time Slice Windows',
    color: 'teal',
    needs: 'MIP 3.3, needs good updates',
    verdict: 'shows the critical path shift',
  },
];

export function DelayMethods() {
  return (
    <Figure
      height={256}
      title="YOUR RECORDS AND THE DATE OF THE ANALYSIS CHOOSE THE METHOD"
      label="Four methods of delay analysis: impacted as-planned and time impact analysis look ahead, as-planned versus as-built and time slice windows look back."
    >
      <T x={436} y={42} as="s" anchor="middle">
        PROSPECTIVE: judged by what was expected at the time
      </T>
      <T x={140} y={91} as="s" anchor="end">
        additive
      </T>
      <Lines x={140} y={170} as="s" anchor="end" lines={['subtractive or', 'observational']} />
      {methods.map(({ name, color, needs, verdict }, place) => {
        // Even places go left, odd ones right. The cards span 150 to 722, and the headings are
        // centred on the middle of that, 436.
        const x = place % 2 ? 442 : 150;
        // Places 0 and 1 take the prospective row, 2 and 3 the retrospective one. Swapping entries
        // across this boundary would put a method under the wrong heading.
        const y = place < 2 ? 50 : 136;
        return (
          <g key={name}>
            <Card x={x} y={y} w={280} h={74} color={color} strip="top" thick={5} />
            <T x={x + 14} y={y + 24} as="k">
              {name}
            </T>
            <T x={x + 14} y={y + 40} as="s">
              {needs}
            </T>
            <T x={x + 266} y={y + 63} as="s" anchor="end">
              {verdict}
            </T>
          </g>
        );
      })}
      <T x={436} y={224} as="s" anchor="middle">
        RETROSPECTIVE: judged by what happened
      </T>
      <T x={400} y={247} as="s" anchor="middle">
        Collapsed As-Built (MIP 3.8, 3.9) takes delays out of the as-built schedule. Strong, but as-built logic is rare.
      </T>
    </Figure>
  );
}
