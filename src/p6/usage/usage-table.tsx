import { type RefObject, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { clamp, firstIndex, sum } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import type { Period } from '../../core/cost/financial-periods';
import type { UsageSheet } from '../../core/cost/usage';
import { formatDate } from '../../core/fields/display';
import { formatCompact } from '../../core/reports/texts';
import { Figure } from '../../panes/figure';
import { defaultAppConfig } from '../../state/app-config';
import { configStore } from '../../state/config-store';
import { RoomOfRows } from '../../ui/rows/room-of-rows';
import { useRowWindow } from '../../ui/rows/use-row-window';
import { useSize } from '../../ui/use-size';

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
  const { nameWidth, totalWidth, periodWidth, start, shown } = useColumnsInView(frame, sheet, dataDate);
  const inView = periods.slice(start, start + shown).map((period, place) => ({
    ...period,
    index: start + place,
    look: lookOf(period, dataDate),
  }));
  const figures = (values: readonly number[]) =>
    inView.map(({ index, look }) => (
      <td key={index} className={look} aria-colindex={index + 3}>
        {values[index] !== 0 && <Figure value={values[index]} />}
      </td>
    ));
  return (
    <div ref={frame} className="grid p6u">
      <div style={{ width: nameWidth + totalWidth + periods.length * periodWidth }}>
        <table
          aria-label={title}
          aria-rowcount={rows.length + 2}
          aria-colcount={periods.length + 2}
          style={{ width: nameWidth + totalWidth + shown * periodWidth }}
        >
          <thead>
            <tr>
              <th style={{ width: nameWidth }}>{rowHead}</th>
              <th style={{ width: totalWidth }}>Total</th>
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
              <td>
                <Figure value={sum(totals)} />
              </td>
              {figures(totals)}
            </tr>
          </tfoot>
        </table>
      </div>
    </div>
  );
}

function lookOf({ start, end }: Period, dataDate: Time): string | undefined {
  if (end <= dataDate) return 'past';
  return start <= dataDate ? 'data-date' : undefined;
}

/** How many signs the columns must have room for. No figure is longer than the total below it. */
const longestTexts = remembered(({ periods, totals }: UsageSheet) => {
  const texts = [...periods.map(({ label }) => label), ...totals.map((total) => formatCompact(total))];
  return {
    inPeriod: texts.reduce((most, { length }) => Math.max(most, length), 0),
    total: formatCompact(sum(totals)).length,
  };
});

/* In pixels at the standard text size. */
const leastNameWidth = 230;
const mostNameWidth = 420;
const leastTotalWidth = 82;
const leastPeriodWidth = 58;
const mostPeriodWidth = 120;

/**
 * The widths of the columns, and which periods are in view. The table stays in its frame while that is scrolled
 * sideways, and shows other periods: half a figure at an edge would read as another one.
 */
function useColumnsInView(frame: RefObject<HTMLElement | null>, sheet: UsageSheet, dataDate: Time) {
  const { periods } = sheet;
  const { width } = useSize(frame, { width: 900, height: 200 });
  const scale = Math.max(1, configStore.useValue(({ config }) => config.fontSize) / defaultAppConfig.fontSize);
  const longest = longestTexts(sheet);
  const periodWidth = Math.round(scale * clamp(8 * longest.inPeriod + 20, leastPeriodWidth, mostPeriodWidth));
  const totalWidth = Math.round(scale * Math.max(9 * longest.total + 20, leastTotalWidth));
  const room = width - totalWidth;
  const shown = clamp(Math.floor((room - scale * leastNameWidth) / periodWidth), 1, periods.length);
  const nameWidth = Math.min(room - shown * periodWidth, Math.round(scale * mostNameWidth));

  const [scrolled, setScrolled] = useState(0);
  useLayoutEffect(() => {
    const element = frame.current!;
    // Figures that came a frame later than the scroll would stand under the wrong periods.
    const follow = () => flushSync(() => setScrolled(Math.round(element.scrollLeft / periodWidth)));
    element.addEventListener('scroll', follow);
    return () => element.removeEventListener('scroll', follow);
  }, [frame, periodWidth]);

  const showDataDate = useEffectEvent(() => {
    const current = firstIndex(periods, ({ end }) => end > dataDate);
    frame.current!.scrollLeft = (current - 1) * periodWidth;
  });
  // Other periods stand in the place of those that were scrolled to.
  // biome-ignore lint/correctness/useExhaustiveDependencies: they say when, not what
  useLayoutEffect(() => showDataDate(), [dataDate, periods[0]?.start, periods[0]?.end]);
  return { nameWidth, totalWidth, periodWidth, shown, start: clamp(scrolled, 0, periods.length - shown) };
}
