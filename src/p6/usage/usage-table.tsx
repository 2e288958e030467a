import { useRef } from 'react';
import { sum } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import type { Period } from '../../core/cost/financial-periods';
import type { UsageSheet } from '../../core/cost/usage';
import { formatDate } from '../../core/fields/display';
import { formatCompact } from '../../core/reports/texts';
import { Figure } from '../../panes/figure';
import { usePeriodsInView } from '../../panes/periods-in-view';
import { RoomOfRows } from '../../ui/rows/room-of-rows';
import { useRowWindow } from '../../ui/rows/use-row-window';

interface UsageTableProps {
  /** Names it for assistive technology. */
  title: string;
  rowHead: string;
  sheet: UsageSheet;
  dataDate: Time;
}

/** The figures by period, of which only those in view are drawn. */
export function UsageTable({ title, rowHead, sheet, dataDate }: UsageTableProps) {
  const { periods, rows, totals } = sheet;
  const frame = useRef<HTMLDivElement>(null);
  const { first, end, above, below } = useRowWindow(frame, rows.length);
  const longest = longestTexts(sheet);
  const view = usePeriodsInView(frame, {
    periods,
    signs: longest.inPeriod,
    besideWidth: Math.max(9 * longest.total + 20, 82),
    from: dataDate,
  });
  const { start, shown } = view;
  const inView = periods.slice(start, start + shown).map((period, place) => ({
    ...period,
    index: start + place,
    look: lookOf(period, dataDate),
  }));
  // Materials add up to nothing.
  const isTotalled = totals.some((total) => total !== 0);
  const figures = (values: readonly number[]) =>
    inView.map(({ index, look }) => (
      <td key={index} className={look} aria-colindex={index + 3}>
        {values[index] !== 0 && <Figure value={values[index]} />}
      </td>
    ));
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it
    <section ref={frame} className="grid by-period p6u painted" aria-label={title} tabIndex={0}>
      <div style={{ width: view.fullWidth }}>
        <table
          aria-label={title}
          aria-rowcount={rows.length + 2}
          aria-colcount={periods.length + 2}
          style={{ width: view.width }}
        >
          <thead>
            <tr>
              <th style={{ width: view.nameWidth }}>{rowHead}</th>
              <th style={{ width: view.besideWidth }}>Total</th>
              {inView.map(({ index, label, start, look }) => (
                // The label of a week is without a year.
                <th
                  key={index}
                  className={look}
                  aria-colindex={index + 3}
                  title={`${label}, from ${formatDate(start)}`}
                >
                  {label}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {above > 0 && <RoomOfRows height={above} />}
            {rows.slice(first, end).map(({ id, label, sub, values, total }, place) => (
              <tr key={id} aria-rowindex={first + place + 2}>
                <th scope="row" title={sub}>
                  {label} <small className="muted">{sub}</small>
                </th>
                <td>
                  <b>
                    <Figure value={total} />
                  </b>
                </td>
                {figures(values)}
              </tr>
            ))}
            {below > 0 && <RoomOfRows height={below} />}
          </tbody>
          <tfoot>
            <tr aria-rowindex={rows.length + 2}>
              <th scope="row">Total</th>
              <td>{isTotalled && <Figure value={sum(totals)} />}</td>
              {figures(totals)}
            </tr>
          </tfoot>
        </table>
      </div>
    </section>
  );
}

/** At the moment between two periods, the data date closes the one that ends there. */
function lookOf({ start, end }: Period, dataDate: Time): string | undefined {
  if (end < dataDate) return 'past';
  return start < dataDate ? 'data-date' : undefined;
}

/**
 * How many signs the columns must have room for. Hardly a figure is longer than the total below it; those of materials, which no
 * total holds, fit into the narrowest column.
 */
const longestTexts = remembered(({ periods, totals }: UsageSheet) => {
  const texts = [...periods.map(({ label }) => label), ...totals.map((total) => formatCompact(total))];
  return {
    inPeriod: texts.reduce((most, { length }) => Math.max(most, length), 0),
    total: formatCompact(sum(totals)).length,
  };
});
