/*
 * Lets the user order, add and remove the columns of an activity table and choose its default
 * sort. The component keeps no state: it derives its lists from `widget` and `schedule` on each
 * render, and each control sends a new `columns` or `sort` through `onChange`. Column edits start
 * from the list that is shown, not from `widget.columns`, so even a single move stores the whole
 * list.
 */
import { ArrowDown, ArrowUp } from 'lucide-react';
import { movedBy } from '../../basics/lists';
import { dimensionOptions } from '../../core/reports/progress/dimensions';
import {
  offeredTableColumns,
  shownTableColumns,
  tableColumnLabel,
  tableColumnToday,
} from '../../core/reports/widgets/tables/activity-table';
import { type Choice, FieldGroup, Select } from '../../ui/controls/choices';
import { Captioned } from '../../ui/controls/fields';
import { IconButton } from '../../ui/controls/icon-button';
import { PickList } from '../../ui/controls/pick-list';
import { RemovalButton } from '../../ui/controls/removal-button';
import './columns-editor.css';
import type { WidgetTabProps } from './tab-props';

/** The columns of a table of activities, and by which of them it is sorted at first. */
export function TableColumnsEditor({ widget, schedule, onChange }: WidgetTabProps) {
  // Undefined means schedule order, and the direction select is then disabled. Picking another
  // sort column keeps the present direction, or ascending if there was none.
  const { sort } = widget;
  // The last remaining column gets no removal handler, so this editor cannot empty the list.
  const columns = shownTableColumns(widget.columns);
  // Compared by their present ids, so that a column stored under another id for the same thing is
  // not offered again.
  const shown = new Set(columns.map((id) => tableColumnToday(schedule, id)));
  const offered = offeredTableColumns(dimensionOptions(schedule)).filter(([id]) => !shown.has(id));
  const labelOf = (id: string) => tableColumnLabel(schedule, id);
  // The table stays sorted by a column that was removed.
  const sortable = new Set(sort ? [...columns, sort.by] : columns);
  // Returns a click handler. For the third column, `move(2, -1)` takes it one place to the left;
  // the buttons at either end get no handler, so a column is not moved past the edge.
  const move = (place: number, steps: number) => () => onChange({ columns: movedBy(columns, place, steps) });
  return (
    <FieldGroup label="Columns">
      <p className="muted">(click a heading in the table to sort)</p>
      <ol className="column-list" data-rows>
        {columns.map((id, place) => (
          <li key={id}>
            <span>{labelOf(id)}</span>
            <IconButton icon={ArrowUp} title="Move left" onClick={place > 0 ? move(place, -1) : undefined} />
            <IconButton
              icon={ArrowDown}
              title="Move right"
              onClick={place < columns.length - 1 ? move(place, 1) : undefined}
            />
            <RemovalButton
              title="Remove column"
              onRemove={columns.length > 1 ? () => onChange({ columns: columns.toSpliced(place, 1) }) : undefined}
            />
          </li>
        ))}
      </ol>
      <PickList prompt="+ Add column…" options={offered} onPick={(id) => onChange({ columns: [...columns, id] })} />
      <Captioned label="Default sort" className="above">
        <div className="halves">
          <Select
            label="Default sort"
            value={sort?.by ?? ''}
            options={[['', 'Schedule order'], ...[...sortable].map((id): Choice<string> => [id, labelOf(id)])]}
            onChange={(by) => onChange({ sort: by === '' ? undefined : { by, desc: sort?.desc ?? false } })}
          />
          <Select
            label="Direction of the default sort"
            value={sort?.desc ? 'desc' : 'asc'}
            options={directions}
            disabled={!sort}
            onChange={(way) => sort && onChange({ sort: { ...sort, desc: way === 'desc' } })}
          />
        </div>
      </Captioned>
    </FieldGroup>
  );
}

/**
 * Read only when the component renders, so it can stand below it.
 */
const directions = [
  ['asc', 'Ascending'],
  ['desc', 'Descending'],
] as const;
