import { type KeyboardEvent, type MouseEvent, memo, useId, useRef, useState } from 'react';
import { clamp } from '../../basics/numbers';
import { monthStart, monthsBetween, type Time, wallClockNow } from '../../basics/time';
import { type CapacityPlan, type CapacityRow, isOverCapacity } from '../../core/company/capacity';
import { formatWholeNumber } from '../../core/fields/display';
import { usePeriodsInView } from '../../panes/periods-in-view';
import { classNames } from '../../ui/class-names';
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
  const { first, end, above, below, rowHeight, reveal } = useRowWindow(frame, rows.length, 'tbody');
  // What is to come can still be changed. Where nothing is, the first month says more than the last.
  const now = monthStart(wallClockNow());
  const from = months.some(({ start }) => start === now) ? now : 0;
  const view = usePeriodsInView(frame, { periods: months, signs: mostSigns(plan), besideWidth: 80, from });
  const { start, shown } = view;

  // It stays with its resource and its month while more projects are read.
  const [chosen, setChosen] = useState<{ key: string; month: Time }>();
  const chosenRow = rows.findIndex(({ key }) => key === chosen?.key);
  const chosenMonth = chosen && months.length > 0 ? monthsBetween(months[0].start, chosen.month) : -1;
  const choose = (wantedRow: number, wantedMonth: number) => {
    if (rows.length === 0) return;
    const row = clamp(wantedRow, 0, rows.length - 1);
    const month = clamp(wantedMonth, 0, months.length - 1);
    setChosen({ key: rows[row].key, month: months[month].start });
    reveal(row);
    view.reveal(month);
  };
  const move = ([right, down]: readonly [number, number]) => {
    const topRow = Math.ceil(frame.current!.scrollTop / rowHeight);
    choose((chosenRow < 0 ? topRow : chosenRow) + down, (chosenMonth < 0 ? start : chosenMonth) + right);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const rowsPerPage = Math.max(1, Math.floor(frame.current!.clientHeight / rowHeight) - 1);
    const way = wayOfKey(event.key, rowsPerPage);
    if (!way || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    move(way);
  };
  const onClick = ({ target }: MouseEvent) => {
    const cell = (target as Element).closest<HTMLElement>('td[data-month]');
    if (cell) choose(Number(cell.closest<HTMLElement>('tbody')!.dataset.row), Number(cell.dataset.month));
  };
  const cellId = useId();
  return (
    <section ref={frame} className="grid by-period yielding capacity painted" aria-label="Months">
      <div style={{ width: view.fullWidth }}>
        <table
          // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a table in which cells are chosen is a grid
          role="grid"
          aria-label="Capacity by month"
          aria-rowcount={2 * rows.length + 1}
          aria-colcount={months.length + 2}
          aria-activedescendant={chosenRow < 0 ? undefined : cellId}
          tabIndex={0}
          style={{ width: view.width }}
          onKeyDown={onKeyDown}
          onClick={onClick}
          // Where the arrows start from comes into view, but nothing moves away from the pointer.
          onFocus={({ currentTarget }) => currentTarget.matches(':focus-visible') && move([0, 0])}
        >
          <thead>
            <tr>
              <th style={{ width: view.nameWidth }}>{head}</th>
              <th style={{ width: view.besideWidth }} />
              {months.slice(start, start + shown).map(({ label, start: time }, place) => (
                <th key={time} aria-colindex={start + place + 3}>
                  {label}
                </th>
              ))}
            </tr>
          </thead>
          {above > 0 && <RoomOfGroups height={above} />}
          {rows.slice(first, end).map((one, place) => (
            <CapacityLines
              key={one.key}
              row={one}
              place={first + place}
              start={start}
              shown={shown}
              current={first + place === chosenRow ? chosenMonth : undefined}
              currentId={cellId}
            />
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
  /** Its place among all rows. */
  place: number;
  /** The first month in view, and how many there are. */
  start: number;
  shown: number;
  /** The month whose cell the arrows have come to, if that is in this row. */
  current: number | undefined;
  currentId: string;
}

/** A scroll down leaves those as they are that stay in view. */
const CapacityLines = memo(function CapacityLines(props: CapacityLinesProps) {
  const { row, place, start, shown, current, currentId } = props;
  const { label, demand, capacity } = row;
  const inView = Array.from({ length: shown }, (_, index) => start + index);
  const sharesId = useId();
  return (
    <tbody data-row={place}>
      <tr aria-rowindex={2 * place + 2}>
        <th scope="rowgroup" rowSpan={2} title={label}>
          <span>{label}</span>
        </th>
        <th scope="row">Demand</th>
        {inView.map((month) => {
          const units = unitsText(demand(month));
          const isOver = isOverCapacity(row, month);
          const isCurrent = month === current;
          const shares = sharesOf(row, month);
          return (
            <td
              key={month}
              id={isCurrent ? currentId : undefined}
              data-month={month}
              aria-colindex={month + 3}
              className={classNames(isOver && 'over', isCurrent && 'current')}
              aria-label={isOver ? `${units}, over capacity` : units}
              aria-describedby={isCurrent ? sharesId : undefined}
              title={isCurrent ? undefined : shares.join('\n')}
            >
              {units}
              {isCurrent && shares.length > 0 && (
                <span id={sharesId} className="capacity-shares">
                  {shares.map((share) => (
                    <span key={share}>{share}</span>
                  ))}
                </span>
              )}
            </td>
          );
        })}
      </tr>
      <tr aria-rowindex={2 * place + 3} className="muted">
        <th scope="row">Capacity</th>
        {inView.map((month) => (
          <td key={month} aria-colindex={month + 3}>
            {unitsText(capacity(month))}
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
function sharesOf({ byProject }: CapacityRow, month: number): string[] {
  const shares = [...byProject].filter(([, units]) => units(month) > 0);
  return shares.map(([code, units]) => `${code}: ${formatWholeNumber(units(month))}`);
}

/** How many signs a column must have room for. */
function mostSigns({ rows }: CapacityPlan): number {
  const most = rows.reduce((largest, row) => Math.max(largest, row.most), 0);
  return Math.max('Jan-26'.length, unitsText(most).length);
}
