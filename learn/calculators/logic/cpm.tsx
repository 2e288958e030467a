/*
 * Works out early dates, late dates and float for a fixed network of four activities, then shows
 * them as a diagram, tiles and a table. `work` derives the dates that tie the activities together
 * and lets `dated` complete each of them. `Result` hands the finished activities to `drawNetwork`,
 * and both mark as critical whatever has a total float of 0. The links are written into the
 * formulas and again into the drawing, so a change to the network has to be made in both.
 */
import { clamp } from '../../../src/basics/numbers';
import { classNames } from '../../../src/ui/class-names';
import { C } from '../../pieces/colors';
import { DataTable } from '../../pieces/data-table';
import { Kpi, Tiles } from '../../pieces/kpi';
import { Advice } from '../kit/advice';
import { calculator } from '../kit/calculator';
import { Chart, type Draw } from '../kit/chart';
import { range } from '../kit/controls';
import { bar, displayFont, line, monoFont, tx } from '../kit/drawing';
import './cpm.css';

/**
 * Dates count days from 0, and a finish is the very day on which a successor may start: A runs
 * from 0 to 5, and B starts on 5.
 */
interface Activity {
  id: 'A' | 'B' | 'C' | 'D';
  dur: number;
  es: number;
  ef: number;
  ls: number;
  lf: number;
  /** Total float. */
  tf: number;
  /** Free float. */
  ff: number;
}

interface Figures {
  a: number;
  d: number;
  /**
   * Repeats the total float of C from `activities`, so that the exercise can test it without a
   * search.
   */
  tfC: number;
  activities: Activity[];
  throughB: number;
  throughC: number;
  /** The chains that drive the finish: one, or both when they are equally long. */
  criticalPaths: string[];
}

export const cpm = calculator({
  t: 'CPM calculator',
  tag: 'forward pass · backward pass · float',
  controls: {
    a: range('A duration', 1, 20, 1, 5),
    b: range('B duration', 1, 20, 1, 8),
    c: range('C duration', 1, 20, 1, 6),
    d: range('D duration', 1, 20, 1, 6),
  },
  note: 'The network is A → B → D and A → C → D. All links run from finish to start without lag, and A starts on day 0.',
  work({ a, b, c, d }): Figures {
    // D waits for the longer of its two predecessors: 5 + max(8, 6) = 13. The same day is the late
    // finish of both B and C. Going back from it by the longer duration gives the late finish of
    // A, which is therefore always its early finish.
    const startD = a + Math.max(b, c);
    const activityC = dated('C', c, a, startD, startD);
    return {
      a,
      d,
      tfC: activityC.tf,
      activities: [
        dated('A', a, 0, startD - Math.max(b, c), a),
        dated('B', b, a, startD, startD),
        activityC,
        dated('D', d, startD, startD + d, startD + d),
      ],
      throughB: a + b + d,
      throughC: a + c + d,
      criticalPaths: [...(b >= c ? ['A → B → D'] : []), ...(c >= b ? ['A → C → D'] : [])],
    };
  },
  chal: {
    text: 'Make activity C critical, with a total float of 0, without changing the durations of A or D.',
    // A and D must keep their opening durations of 5 and 6. That leaves B and C to change, and C
    // has no float once it is at least as long as B.
    test: ({ a, d, tfC }) => a === 5 && d === 6 && tfC === 0,
  },
  // Spaces inside a path become no-break spaces before the paths are joined, so a line can wrap
  // only around the “and”.
  Result: (figures) => {
    const { activities, throughB, throughC, criticalPaths } = figures;
    const areBothCritical = criticalPaths.length > 1;
    return (
      <>
        <Chart
          ratio={0.34}
          label="Network diagram with early and late dates and the critical path highlighted"
          draw={drawNetwork(activities)}
        />
        <Tiles>
          <Kpi k="Project duration" v={`${Math.max(throughB, throughC)} d`} />
          <Kpi
            k="Critical path"
            v={criticalPaths.map((path) => path.replaceAll(' ', '\u00a0')).join(' and ')}
            tone="bad"
          />
          <Kpi k="Paths" v={`A-B-D = ${throughB}`} sub={`A-C-D = ${throughC}`} />
          <Kpi
            k="Multiple critical?"
            v={areBothCritical ? 'YES — both' : 'no'}
            tone={areBothCritical ? 'warn' : undefined}
          />
        </Tiles>
        <div className="passes">
          <DataTable head={['Act', 'Dur', 'ES', 'EF', 'LS', 'LF', 'TF', 'FF', '']} label="Early and late dates">
            {activities.map(({ id, dur, es, ef, ls, lf, tf, ff }) => (
              <tr key={id} className={classNames(tf === 0 && 'critical')}>
                <td>{id}</td>
                <td>{dur}</td>
                <td>{es}</td>
                <td>{ef}</td>
                <td>{ls}</td>
                <td>{lf}</td>
                <td>{tf === 0 ? <b className="cross">{tf}</b> : tf}</td>
                <td>{ff}</td>
                <td>{tf === 0 && <span className="cross">CRITICAL</span>}</td>
              </tr>
            ))}
          </DataTable>
        </div>
        {areBothCritical && (
          <Advice kind="hint" lead="Two critical paths.">
            B and C both drive the finish. Take a day out of one of them and the other still finishes when it did: you
            have paid for the day and gained nothing.
          </Advice>
        )}
      </>
    );
  },
});

/** An activity between its early start and its late finish; `next` is when its earliest successor starts. */
function dated(id: Activity['id'], dur: number, es: number, lf: number, next: number): Activity {
  // C, with a duration of 6, an early start of 5 and a late finish of 13: ef is 11 and ls is 7, so
  // the total float is 7 − 5 = 2. Its successor starts on 13, so the free float is 13 − 11 = 2.
  // For D, which has no successor, `next` is its own finish.
  const ef = es + dur;
  const ls = lf - dur;
  return { id, dur, es, ef, ls, lf, tf: ls - es, ff: next - ef };
}

/**
 * Durations move in whole days, so zero is met exactly and needs no tolerance.
 */
const isCritical = ({ tf }: Activity) => tf === 0;

function drawNetwork(activities: Activity[]): Draw {
  return (g, w, ht) => {
    // Relies on the order in which `work` lists the activities.
    const [a, b, c, d] = activities;
    const size = clamp(ht / 200, 0.93, 1.35);
    // Centres of neighbouring columns lie 0.34 of the width apart. A box of at most 0.29 leaves
    // 0.05 for the link between them.
    const width = Math.min(126 * size, 0.29 * w);
    const isNarrow = width < 90 * size;
    const height = 64 * size;
    const header = 18 * size;
    const at = (x: number, y: number) => ({ x: x * w, y: y * (ht - 20) + 10 });
    const places = { A: at(0.16, 0.5), B: at(0.5, 0.24), C: at(0.5, 0.76), D: at(0.84, 0.5) };

    for (const [from, to] of [
      [a, b],
      [a, c],
      [b, d],
      [c, d],
    ]) {
      // Two critical ends are proof enough in this network, where B and C start as soon as A ends,
      // and a critical one ends as D starts.
      const isDriving = isCritical(from) && isCritical(to);
      const { x, y } = places[from.id];
      const next = places[to.id];
      line(g, [x + width / 2, y], [next.x - width / 2, next.y], isDriving ? C.red : C.rule, isDriving ? 3 : 1.5);
    }

    for (const activity of activities) {
      const { id, dur, es, ef, ls, lf, tf } = activity;
      const { x, y } = places[id];
      const left = x - width / 2;
      const top = y - height / 2;
      // White ground first, then the header strip, then the frame, which would otherwise be partly
      // painted over.
      bar(g, left, top, width, height, '#fff');
      bar(g, left, top, width, header, isCritical(activity) ? '#FDF4F3' : C.lt);
      g.strokeStyle = isCritical(activity) ? C.red : C.rule;
      g.lineWidth = isCritical(activity) ? 2 : 1;
      g.strokeRect(left, top, width, height);
      tx(g, `${id}   d=${dur}`, x, top + 13 * size, C.navy, displayFont(12 * size), 'center');
      const row = (place: number, text: string, col: string, font = monoFont(11 * size)) =>
        tx(g, text, x, top + header + (13 + place * 13) * size, col, font, 'center');
      row(0, isNarrow ? `E ${es}–${ef}` : `ES ${es}  EF ${ef}`, C.ink);
      row(1, isNarrow ? `L ${ls}–${lf}` : `LS ${ls}  LF ${lf}`, C.mute);
      row(2, `TF ${tf}`, isCritical(activity) ? C.red : C.grn, monoFont(11 * size, 'bold'));
    }
  };
}
