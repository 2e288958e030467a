/*
 * Edits the ordered list of levelling priorities, in which the place of a row is its rank. Each
 * action, be it a changed field or sort order, a move, a removal or an addition, builds a new list
 * from the current priorities and hands it whole to onChange. The parent keeps the result and
 * passes it back through options.
 */
import { ArrowUp } from 'lucide-react';
import { changedAt, movedBy } from '../../basics/lists';
import { levelingFields, withAnotherPriority } from '../../core/fields/leveling-fields';
import { fieldToday } from '../../core/schedule/field-names';
import { type LevelingOptions, type LevelingPriority, levelingPriorities } from '../../core/schedule/options';
import type { Schedule } from '../../core/schedule/schedule';
import { fieldColumns } from '../../panes/field-columns';
import { SortOrderSelect } from '../../panes/sort-order-select';
import { AddButton } from '../../ui/controls/add-button';
import { FieldGroup } from '../../ui/controls/choices';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { IconButton } from '../../ui/controls/icon-button';

interface LevelingPrioritiesProps {
  schedule: Schedule;
  options: LevelingOptions;
  /**
   * Gets the complete list in its new order, not the one row that changed.
   */
  onChange: (priorities: LevelingPriority[]) => void;
}

/** The fields that decide in turn which activity gets its resources first; one at least stays. */
export function LevelingPriorities({ schedule, options, onChange }: LevelingPrioritiesProps) {
  const priorities = levelingPriorities(options);
  // Rows are known by their place, as the list carries no ids, so the changed row is put back at
  // the place it came from.
  const { choice, field } = fieldColumns<LevelingPriority>((_, fields, place) =>
    onChange(changedAt(priorities, place, fields)),
  );
  const columns: GridColumn<LevelingPriority>[] = [
    choice('Field Name', 'field', levelingFields(schedule)),
    field({ head: 'Sort Order', width: 120 }, SortOrderSelect, ({ desc }, place) => ({
      desc,
      onChange: (order) => onChange(changedAt(priorities, place, order)),
    })),
    {
      head: '',
      width: 34,
      // The first row gets no handler, as there is no place above it. Moving the row at place 2
      // swaps ranks with the one at place 1.
      cell: (_, place) => (
        <IconButton
          icon={ArrowUp}
          title="Move up"
          onClick={place === 0 ? undefined : () => onChange(movedBy(priorities, place, -1))}
        />
      ),
    },
  ];
  // The rows show field names passed through fieldToday, while the edits start from the priorities
  // as they are held. Removal is offered only from two rows on, and toSpliced leaves the old list
  // untouched: taking place 1 out of three keeps the first and the third.
  return (
    <FieldGroup label="Leveling priorities">
      <Grid
        label="Leveling priorities"
        columns={columns}
        rows={priorities.map((one) => ({ ...one, field: fieldToday(schedule, one.field) }))}
        onRemove={priorities.length > 1 ? (_, place) => onChange(priorities.toSpliced(place, 1)) : undefined}
      />
      <AddButton label="Add" onClick={() => onChange(withAnotherPriority(schedule, priorities))} />
      <p className="muted">
        Activities that can start on the same day are placed in this order; the first field decides, the next breaks
        ties.
      </p>
    </FieldGroup>
  );
}
