import { Info } from 'lucide-react';
import type { Schedule } from '../../core/schedule/schedule';
import { type ResourceColumn, resourceColumnsOf } from '../../core/tasks/resources/resource-columns';
import { classNames } from '../../ui/class-names';

/** A column on the screen or on paper, those of numbers and signs among them. */
interface ShownColumn extends Pick<ResourceColumn, 'key' | 'label' | 'width'> {
  align?: string;
  text?: ResourceColumn['text'];
}

/** The widths of these two, in pixels. */
export const idWidth = 38;
export const indicatorWidth = 26;

export function shownResourceColumns(schedule: Schedule): readonly ShownColumn[] {
  return [
    { key: 'id', label: 'ID', width: idWidth, align: 'right' },
    { key: 'ind', label: 'Indicators', width: indicatorWidth, align: 'center' },
    ...resourceColumnsOf(schedule),
  ];
}

/** The titles of the columns. Nothing can be done with them, so the keyboard does not come here. */
export function ResourceHead({ columns }: { columns: readonly ShownColumn[] }) {
  return (
    <div className="msp-head" role="row" aria-rowindex={1}>
      {columns.map(({ key, label, width, align }) => (
        <div
          key={key}
          className={classNames('msp-th', align, key === 'id' && key)}
          style={{ width }}
          role="columnheader"
          aria-label={label}
        >
          {key === 'ind' ? <Info size={14} aria-hidden /> : <span>{label}</span>}
        </div>
      ))}
    </div>
  );
}
