/*
 * Splits the slip of a project between employer and contractor, window by window, and grants an
 * extension for the employer's days without deducting the contractor's. Each entry of delayWindows
 * yields two sliders; work reads them back by the same keys into slips and adds up both sides.
 * Table and chart then match slips to delayWindows by position, so the order must stay the same
 * throughout. Whether one or both parties slipped decides which advice appears, and isCase serves
 * both the exercise and that advice.
 */
import { sum } from '../../../src/basics/numbers';
import { counted } from '../../../src/basics/texts';
import { delayWindows } from '../../content/cases';
import { Callout } from '../../pieces/callout';
import { C } from '../../pieces/colors';
import { DataTable } from '../../pieces/data-table';
import { Kpi, Tiles } from '../../pieces/kpi';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { type RangeControl, range } from '../kit/controls';
import { axes, bar, dashedLine, displayFont, gridY, monoFont, scale, tx } from '../kit/drawing';
import { labelsOf, legend } from '../kit/labels';

/** The days of one window, by who caused them. */
interface Slip {
  employer: number;
  contractor: number;
}

interface Figures extends Slip {
  total: number;
  slips: Slip[];
}

/**
 * dayControls and isCase are used while this module loads. They can stand further down only
 * because function declarations are hoisted; as arrow functions in constants they would not be
 * ready yet.
 */
export const windows = calculator({
  t: 'Windows analysis',
  tag: 'the driving path moves between windows',
  controls: dayControls(),
  columns: 2,
  work(days): Figures {
    // The keys must be spelt as in dayControls. Its record accepts any string, so type checking
    // does not notice a mismatch, and the days would be undefined.
    const slips = delayWindows.map(({ id }) => ({
      employer: days[`${id} employer`],
      contractor: days[`${id} contractor`],
    }));
    const employer = sum(slips.map((slip) => slip.employer));
    const contractor = sum(slips.map((slip) => slip.contractor));
    return { employer, contractor, total: employer + contractor, slips };
  },
  chal: {
    text: 'Build a case in which the contractor causes more delay in total than the employer and is still entitled to an extension of 40 days or more.',
    test: isCase,
  },
  Result: (figures) => {
    const { employer, contractor, total, slips } = figures;
    // Setting off needs days on both sides. With 30 and 45 the tile warns against -15; with 30 and
    // 0 there is nothing to deduct, and the warning is left out.
    const haveBothSlipped = employer > 0 && contractor > 0;
    return (
      <>
        <Chart
          ratio={0.34}
          label="Cumulative project slip by window split between employer and contractor causes"
          draw={drawSlip(figures)}
        />
        <Tiles>
          <Kpi k="Total slip" v={`${total} d`} />
          <Kpi k="Employer-caused" v={`${employer} d`} tone="good" />
          <Kpi k="Contractor-caused" v={`${contractor} d`} tone="bad" />
          <Kpi
            k="EOT entitlement"
            v={`${employer} d`}
            sub={haveBothSlipped ? `NOT ${employer - contractor} d` : undefined}
            tone="good"
          />
        </Tiles>
        <DataTable
          head={['Window', 'Driving path in that window', 'Employer', 'Contractor', 'Attributed to']}
          label="Delay by window"
        >
          {delayWindows.map(({ id, months, path }, place) => (
            <tr key={id}>
              <td style={{ whiteSpace: 'nowrap' }}>
                <b>
                  {id} {months}
                </b>
              </td>
              <td>{path.join(' → ')}</td>
              <td>{slips[place].employer} d</td>
              <td>{slips[place].contractor} d</td>
              <td>{attribution(slips[place])}</td>
            </tr>
          ))}
        </DataTable>
        {haveBothSlipped ? <Entitlement {...figures} /> : <OneSided {...figures} />}
        <Callout kind="tip" title="Why windows, and not one whole-project analysis">
          <p>
            Another chain drives completion in every window. In W3 it runs through 33 kV bays that the baseline did not
            even contain. A method that inserts every event into the original baseline blames whatever was critical on
            the first day. It gets three of the four windows wrong, and is perfectly consistent about it.
          </p>
        </Callout>
      </>
    );
  },
});

/** What each party's delay means for the other's. */
function Entitlement({ employer, contractor }: Figures) {
  // The advice turns to ok exactly when the exercise is passed. With 30 employer days and 45
  // contractor days the lead already says that the contractor caused more, but the kind stays
  // hint, as 30 is below 40.
  return (
    <Advice
      kind={isCase({ employer, contractor }) ? 'ok' : 'hint'}
      lead={
        contractor > employer
          ? `The contractor caused more delay than the employer — and is still entitled to ${counted(employer, 'day')}.`
          : `The employer caused ${counted(employer, 'day')}; the contractor ${contractor}.`
      }
    >
      Entitlement is not a net figure. The employer held up completion for {counted(employer, 'day')}, so the contractor
      gets an extension of {counted(employer, 'day')}. Its own {counted(contractor, 'day')} it answers for separately,
      in liquidated damages. Setting one off against the other, to arrive at {employer - contractor}, is the error that
      delay disputes argue over most.
    </Advice>
  );
}

/** With delay of one party at most, there is nothing to set off. */
function OneSided({ employer, contractor }: Figures) {
  if (employer > 0) {
    return (
      <Advice kind="hint" lead={`Only the employer caused delay: ${counted(employer, 'day')}.`}>
        The contractor gets all of it as an extension, and owes no damages. Give it some delay of its own, and see that
        the extension stays.
      </Advice>
    );
  }
  // The employer has 0 days from here on, so only the contractor's decide.
  return contractor > 0 ? (
    <Advice kind="hint" lead={`Only the contractor caused delay: ${counted(contractor, 'day')}.`}>
      There is nothing to extend the time for, and liquidated damages fall due for all of it.
    </Advice>
  ) : (
    <Advice kind="hint" lead="No window has slipped.">
      Give the parties some days of delay, and see who answers for them.
    </Advice>
  );
}

/**
 * The two entries of a window follow each other, so that with two columns they share a row. Ids
 * have to be unique, since a repeated key would replace the earlier slider.
 */
function dayControls(): Record<string, RangeControl> {
  return Object.fromEntries(
    delayWindows.flatMap(({ id, months, employer, contractor }) => [
      [`${id} employer`, range(`${id}  ${months} — employer days`, 0, 60, 1, employer)],
      [`${id} contractor`, range(`${id}  ${months} — contractor days`, 0, 60, 1, contractor)],
    ]),
  );
}

/** Whether the contractor caused more than the employer and has a considerable extension all the same. */
function isCase({ employer, contractor }: Slip): boolean {
  // A tie fails and 40 itself counts: 41 against 40 passes, 40 against 40 does not.
  return contractor > employer && employer >= 40;
}

function attribution({ employer, contractor }: Slip): string {
  // Both is said of equal days only. Otherwise the larger share names the window, even at 10
  // against 9.
  if (employer === contractor) return employer === 0 ? 'No slip' : 'Both';
  return employer > contractor ? 'Employer' : 'Contractor';
}

function drawSlip({ total, slips }: Figures): Draw {
  return (g, w, ht) => {
    const pad = { l: 12, r: 12, t: 34, b: 32 };
    const right = w - pad.r;
    const bottom = ht - pad.b;
    // Start and end are swapped because canvas heights grow downwards. The least value of 20 keeps
    // the scale from dividing by zero when nothing has slipped, and the factor 1.1 leaves headroom
    // for labels.
    const y = scale(0, 1.1 * Math.max(total, 20), bottom, pad.t);
    const slot = (right - pad.l) / slips.length;
    gridY(g, w, ht, pad, 4);
    axes(g, w, ht, pad);
    const labels = labelsOf(g, w, ht);
    // The slip up to the current window, on which its bar is stacked. From 10, with 20 employer
    // and 5 contractor days, green runs from 10 to 30, red to 35, and the next window starts at
    // 35.
    let before = 0;
    for (const [place, { employer, contractor }] of slips.entries()) {
      const { id, months } = delayWindows[place];
      const left = pad.l + (place + 0.12) * slot;
      const middle = pad.l + (place + 0.5) * slot;
      const after = before + employer + contractor;
      bar(g, left, y(before + employer), 0.76 * slot, y(before) - y(before + employer), C.grn);
      bar(g, left, y(after), 0.76 * slot, y(before + employer) - y(after), C.red);
      tx(g, id, middle, bottom + 13, C.navy, displayFont(11), 'center');
      tx(g, months, middle, bottom + 26, C.mute, monoFont(w < 420 ? 10 : 11), 'center');
      if (after > before) {
        labels.put(`+${after - before}d`, [[middle, y(after) - 5, 'center']], C.ink, monoFont(11, 'bold'));
      }
      before = after;
    }
    dashedLine(g, [pad.l, y(total)], [right, y(total)], C.navy);
    // Put after the labels of the windows, which therefore keep their places. Where the last one
    // is in the way at the right end, this text moves to the left end of the line.
    labels.put(
      `total ${total} d`,
      [
        [right, y(total) - 5, 'right'],
        [pad.l + 4, y(total) - 5],
      ],
      C.navy,
      monoFont(11, 'bold'),
    );
    if (w > 420) tx(g, 'cumulative slip (days)', pad.l, 14, C.mute);
    const entries = [
      { text: 'employer', col: C.grn },
      { text: 'contractor', col: C.red },
    ];
    legend(g, entries, { left: w > 420 ? right - 180 : pad.l, right, y: 14 });
  };
}
