import { type KeyboardEvent, memo, useRef } from 'react';
import { remembered } from '../../basics/remembered';
import { monthStart, wallClockNow } from '../../basics/time';
import { type CapacityPlan, type CapacityRow, isOverCapacity } from '../../core/company/capacity';
import { formatWholeNumber } from '../../core/fields/display';
import { usePeriodsInView } from '../../panes/periods-in-view';
import { wayOfKey } from '../../ui/keys';
import { RoomOfRows } from '../../ui/rows/room-of-rows';
import { useRowWindow } from '../../ui/rows/use-row-window';

interface CapacityTableProps {
  plan: CapacityPlan;
  /** Stands over the names. */
  head: string;
  /** Stands in the place of the rows while there are none. */
  empty: string;
}

/** Demand and capacity of each resource or role by month. Only what is in view is drawn. */
export function CapacityTable({ plan, head, empty }: CapacityTableProps) {
  const { months, rows } = plan;
  const frame = useRef<HTMLElement>(null);
  const { first, end, above, below } = useRowWindow(frame, rows.length, 'tbody');
  // What is to come can still be changed. Where nothing is, the first month says more than the last.
  const now = monthStart(wallClockNow());
  const from = months.some(({ start }) => start === now) ? now : 0;
  const view = usePeriodsInView(frame, { periods: months, signs: mostSigns(plan), besideWidth: 80, from });
  const { start, shown } = view;

  // Up and down is left to the browser.
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const [right] = wayOfKey(event.key, 0) ?? [0];
    if (right === 0) return;
    event.preventDefault();
    const { scrollLeft, scrollWidth } = event.currentTarget;
    event.currentTarget.scrollLeft = Math.min(scrollLeft + right * view.periodWidth, scrollWidth);
  };
  return (
    <section
      ref={frame}
      className="grid by-period yielding capacity"
      aria-label="Months"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll it
      tabIndex={0}
      onKeyDown={onKeyDown}
    >
      <div style={{ width: view.fullWidth }}>
        <table
          aria-label="Capacity by month"
          aria-rowcount={2 * rows.length + 1}
          aria-colcount={months.length + 2}
          style={{ width: view.width }}
        >
          <thead>
            <tr>
              <th style={{ width: view.nameWidth }}>{head}</th>
              <th style={{ width: view.besideWidth }} />
              {months.slice(start, start + shown).map(({ label }, place) => (
                <th key={label} aria-colindex={start + place + 3}>
                  {label}
                </th>
              ))}
            </tr>
          </thead>
          {above > 0 && <RoomOfGroups height={above} />}
          {rows.slice(first, end).map((row, place) => (
            <CapacityLines key={row.key} row={row} rowIndex={2 * (first + place) + 2} start={start} shown={shown} />
          ))}
          {below > 0 && <RoomOfGroups height={below} />}
        </table>
      </div>
      {rows.length === 0 && <p className="muted">{empty}</p>}
    </section>
  );
}

interface CapacityLinesProps {
  row: CapacityRow;
  rowIndex: number;
  /** The first month in view, and how many there are. */
  start: number;
  shown: number;
}

/** A scroll down leaves those as they are that stay in view. */
const CapacityLines = memo(function CapacityLines({ row, rowIndex, start, shown }: CapacityLinesProps) {
  const { label, demand, capacity } = row;
  const inView = Array.from({ length: shown }, (_, place) => start + place);
  return (
    <tbody>
      <tr aria-rowindex={rowIndex}>
        <th scope="rowgroup" rowSpan={2} title={label}>
          {label}
        </th>
        <th scope="row">Demand</th>
        {inView.map((month) => {
          const units = unitsText(demand[month]);
          const isOver = isOverCapacity(row, month);
          return (
            <td
              key={month}
              aria-colindex={month + 3}
              className={isOver ? 'over' : undefined}
              aria-label={isOver ? `${units}, over capacity` : undefined}
              title={sharesText(row, month)}
            >
              {units}
            </td>
          );
        })}
      </tr>
      <tr aria-rowindex={rowIndex + 1} className="muted">
        <th scope="row">Capacity</th>
        {inView.map((month) => (
          <td key={month} aria-colindex={month + 3}>
            {unitsText(capacity[month])}
          </td>
        ))}
      </tr>
    </tbody>
  );
});

function RoomOfGroups({ height }: { height: number }) {
  return (
    <tbody aria-hidden>
      <RoomOfRows height={height} />
    </tbody>
  );
}

function unitsText(units: number): string {
  return units === 0 ? '' : formatWholeNumber(units);
}

/** A line for each project that asks for anything in a month. */
function sharesText({ demand, byProject }: CapacityRow, month: number): string | undefined {
  if (demand[month] === 0) return undefined;
  const shares = [...byProject].filter(([, units]) => units[month] > 0);
  return shares.map(([code, units]) => `${code}: ${formatWholeNumber(units[month])}`).join('\n');
}

/** How many signs a column must have room for. */
const mostSigns = remembered(({ months, rows }: CapacityPlan) => {
  let most = 0;
  for (const { demand, capacity } of rows) {
    for (let month = 0; month < months.length; month++) most = Math.max(most, demand[month], capacity[month]);
  }
  return Math.max('Jan-26'.length, unitsText(most).length);
});
