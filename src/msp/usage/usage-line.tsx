/*
 * Draws one row of a usage table: its name, its total and an amount for each given period. Totals
 * and amounts are hours for work and plain quantities for material. The line is memoized and
 * listens to the selection itself, so a new selection need not redraw the others.
 */
import { memo } from 'react';
import { firstIndex, roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { Period } from '../../core/cost/financial-periods';
import type { Schedule } from '../../core/schedule/schedule';
import { formatWorkHours } from '../../core/tasks/sheet/cell-texts';
import { quantityText } from '../../core/tasks/texts/resource-names';
import { amountsIn, usageLoading } from '../../core/tasks/usage/usage-loading';
import { hoursOfWork, taskOfRow, type UsageRow } from '../../core/tasks/usage/usage-rows';
import { overallocatedDaysOf } from '../../core/tasks/work/overallocations';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { indentOf } from '../sheet/sheet-cells';

interface UsageLineProps {
  id: string;
  schedule: Schedule;
  row: UsageRow;
  place: number;
  buckets: readonly Period[];
  /** How many columns stand before the buckets. */
  firstColumn: number;
  /** It shows whether its task is selected. */
  isSelectable: boolean;
}

/** A row with what falls into the periods in view. */
export const UsageLine = memo(function UsageLine(props: UsageLineProps) {
  const { id, schedule, row, place, buckets, firstColumn, isSelectable } = props;
  const { kind, depth, label, total, unit } = row;
  // A row that is not selectable stops at the first condition, so its task, which may be missing,
  // is never used.
  const isSelected = projectStore.useValue(
    ({ selectedActivities }) => isSelectable && selectedActivities.has(taskOfRow(row)!),
  );
  const overDays = row.kind === 'resource' ? overallocatedDaysOf(schedule, row.record) : [];
  const isHours = unit === hoursOfWork;
  const work = isHours ? formatWorkHours(total) : quantityText(total, unit);
  // The amounts stand in the order of the buckets, and the index below relies on it.
  const amounts = amountsIn(usageLoading(schedule, row), buckets);
  return (
    <tr
      id={id}
      className={classNames('usage-row', kind, isSelected && 'selected')}
      data-place={place}
      aria-rowindex={place + 2}
      aria-selected={isSelectable ? isSelected : undefined}
    >
      <th scope="row" style={{ paddingLeft: indentOf(depth) }} title={label}>
        {label}
      </th>
      <td className={classNames('work', work.length > 10 && 'long')}>{work}</td>
      <td className="details">Work</td>
      {amounts.map((amount, index) => {
        // An amount that rounds to 0 leaves the cell empty. 8 hours become 8h, a quantity of 8
        // stays 8.
        const figure = roundTo(amount, 1) === 0 ? '' : `${roundTo(amount, 1)}${isHours ? 'h' : ''}`;
        const isOver = hasDayIn(overDays, buckets[index]);
        return (
          <td
            key={buckets[index].start}
            className={classNames('figure', isOver && 'over', figure.length > 6 && 'long')}
            aria-colindex={firstColumn + index + 4}
          >
            {figure}
          </td>
        );
      })}
    </tr>
  );
});

function hasDayIn(days: readonly Time[], { start, end }: Period): boolean {
  // The days have to ascend, so that the first one from the start on decides. The end does not
  // belong to the period: with days 10 and 20, a period from 12 to 20 has none, one from 12 to 21
  // has one. If no day is left, undefined is compared, which gives false.
  return days[firstIndex(days, (day) => day >= start)] < end;
}
