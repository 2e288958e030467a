import { type ComponentProps, useRef } from 'react';
import { flushSync } from 'react-dom';
import { AddButton } from '../../ui/controls/add-button';
import { Grid } from '../../ui/controls/grid';

interface RowTableProps<Row> extends Pick<ComponentProps<typeof Grid<Row>>, 'label' | 'columns' | 'empty' | 'staying'> {
  rows: readonly Row[];
  onChange: (rows: Row[]) => void;
  /** The words on the button below the table. */
  addLabel: string;
  /** The name of the button that removes a row. */
  removeLabel?: string;
  /** Makes an empty row. Absent while there is nothing to fill it with. */
  newRow: (() => Row) | undefined;
}

/** A table in a dialog that is typed into. Each row has a button that removes it, and the focus goes into a new one. */
export function RowTable<Row extends { id: string }>(props: RowTableProps<Row>) {
  const { rows, onChange, addLabel, removeLabel = 'Remove', newRow, ...grid } = props;
  const table = useRef<HTMLDivElement>(null);
  const add = (row: Row) => {
    flushSync(() => onChange([...rows, row]));
    table.current!.querySelector<HTMLElement>('tbody tr:last-child :is(input, select)')?.focus();
  };
  return (
    <div ref={table} className="stack">
      <Grid
        {...grid}
        rows={rows}
        keyOf={({ id }) => id}
        onRemove={(row) => onChange(rows.filter((one) => one !== row))}
        removeLabel={removeLabel}
      />
      <AddButton label={addLabel} onClick={newRow && (() => add(newRow()))} />
    </div>
  );
}
