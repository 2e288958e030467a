/*
 * Draws the head of a usage table, for the screen as well as for print: three fixed columns, then
 * one for each given period. Column numbers count from 1, so the first period of all is column 4.
 */
import { formatMonth, type Time } from '../../basics/time';
import type { UsageColumns } from './usage-columns';
import type { UsageWindow } from './usage-window';

interface UsageHeadProps extends Pick<UsageWindow, 'nameWidth' | 'buckets' | 'firstColumn'> {
  /** Stands over the names. */
  title: string;
  columns: UsageColumns;
}

export function UsageHead({ title, columns, nameWidth, buckets, firstColumn }: UsageHeadProps) {
  return (
    <thead>
      <tr>
        <th style={{ width: nameWidth }}>{title}</th>
        <th className="work">Work</th>
        <th className="details">Details</th>
        {buckets.map(({ start, label }, place) => (
          <th key={start} className="figure" style={{ width: columns.width }} aria-colindex={firstColumn + place + 4}>
            {columns.unit === 'day' && isMonday(start) && <span>{formatMonth(start)}</span>}
            {label}
          </th>
        ))}
      </tr>
    </thead>
  );
}

/**
 * The day is read in UTC, so the time zone of the computer cannot move the month to another
 * column.
 */
function isMonday(day: Time): boolean {
  return new Date(day).getUTCDay() === 1;
}
