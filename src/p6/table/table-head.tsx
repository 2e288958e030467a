import { memo } from 'react';
import { type ShownColumn, totalWidth } from '../../core/layouts/layout-columns';
import { classNames } from '../../ui/class-names';
import { activityTableHeaderHeight } from './row-view';

/** The titles of the columns. */
export const TableHead = memo(function TableHead({ columns }: { columns: readonly ShownColumn[] }) {
  return (
    <div className="p6t-head" style={{ width: totalWidth(columns), height: activityTableHeaderHeight }} role="row">
      {columns.map(({ id, align, width, title }) => (
        <div key={id} className={classNames('p6t-th', align)} style={{ width }} role="columnheader">
          <span className="p6t-title">{title}</span>
        </div>
      ))}
    </div>
  );
});
