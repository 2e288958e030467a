/*
 * Shows how the delay to a project splits over successive windows and adds up for each party. The
 * imported case data is reshaped once, when the module loads, into one party and one number of
 * days per window. The component draws a card per window and, below, a bar whose parts are
 * proportional to the days. Label, notes and closing line use the same totals, so their figures
 * follow the data.
 */
import { sum } from '../../../src/basics/numbers';
import { delayWindows } from '../../content/cases';
import { Bar, Card, Figure, Lines, Note, T } from '../kit';

/**
 * A window goes to a single party, and any employer days win. The data should give days to one
 * party per window: 10 and 5 would be drawn as 15 employer days, though the totals count them
 * apart.
 */
const windows = delayWindows.map(({ employer, contractor, ...window }) => ({
  ...window,
  days: employer + contractor,
  party: employer ? ('employer' as const) : ('contractor' as const),
}));
const colors = { employer: 'grn', contractor: 'red' } as const;

/**
 * Zeros are dropped so that the notes print 20 + 15, not 20 + 0 + 15. The sums are the same either
 * way.
 */
const daysOf = (party: 'employer' | 'contractor') => delayWindows.map((window) => window[party]).filter(Boolean);
const ofEmployer = sum(daysOf('employer'));
const ofContractor = sum(daysOf('contractor'));
const total = ofEmployer + ofContractor;

export function DelayWindows() {
  // Days drawn so far. Being local, it starts from zero again on each render.
  let before = 0;
  return (
    <Figure
      height={272}
      title="THE CRITICAL PATH MOVES, AND SO DOES THE BLAME"
      label={`Four windows of a project with the chain that drove each. The employer’s add up to ${ofEmployer} days of delay, the contractor’s to ${ofContractor}.`}
    >
      {windows.map(({ id, months, path, days, party }, place) => {
        const x = 26 + (572 / 3) * place;
        // Each part is drawn 2 narrower, the last one up to the edge of the cards.
        const start = 26 + (before / total) * 750;
        const width = (days / total) * 750 - 2;
        // Must follow the reading of start, or the part would begin where it should end.
        before += days;
        return (
          <g key={id}>
            <Card x={x} y={34} w={176} h={92} color={colors[party]} strip="top" thick={5} />
            <T x={x + 14} y={55} as="k">
              {id}
            </T>
            <T x={x + 162} y={55} as="k" anchor="end">
              {months}
            </T>
            <Lines x={x + 14} y={71} step={13} as="s" lines={path.map((step, link) => (link ? `→ ${step}` : step))} />
            <T x={x + 14} y={116} as="k">
              {days} days, {party}
            </T>
            {place > 0 && (
              <T x={x - 7.5} y={84} as="t" anchor="middle">
                ›
              </T>
            )}
            <Bar x={start} y={154} w={width} h={22} fill={colors[party]} rx={2}>
              {days}
            </Bar>
          </g>
        );
      })}
      <T x={26} y={146} as="s">
        Delay to completion in days, window by window: {total} in all
      </T>
      <Note
        x={26}
        y={186}
        w={366}
        h={54}
        color="grn"
        head={`Employer: ${daysOf('employer').join(' + ')} = ${ofEmployer} days`}
        lines={['This is the extension of time.']}
      />
      <Note
        x={408}
        y={186}
        w={366}
        h={54}
        color="red"
        head={`Contractor: ${daysOf('contractor').join(' + ')} = ${ofContractor} days`}
        lines={['They earn nothing. Delay damages may run.']}
      />
      <T x={400} y={262} as="k" anchor="middle">
        Never {ofEmployer} − {ofContractor} = {ofEmployer - ofContractor}: judge each delay by itself, then add up for
        each party.
      </T>
    </Figure>
  );
}
