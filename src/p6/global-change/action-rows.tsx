import { changedAt } from '../../basics/lists';
import { remembered } from '../../basics/remembered';
import type { ColumnDef } from '../../core/fields/column';
import type { GlobalChangeAction } from '../../core/fields/global-change';
import { useColumns } from '../../panes/column-select';
import { AddButton } from '../../ui/controls/add-button';
import { type Choice, Select } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';

const globalChangeOperators: readonly Choice<GlobalChangeAction['op']>[] = [
  ['set', '='],
  ['add', '+'],
  ['subtract', '−'],
  ['multiply', '×'],
  ['divide', '÷'],
  ['append', 'append'],
  ['prepend', 'prepend'],
];

interface ActionRowsProps {
  /** When the changes are made: "Then" or "Else". */
  title: string;
  actions: readonly GlobalChangeAction[];
  onChange: (actions: GlobalChangeAction[]) => void;
  empty: string;
}

/** A list of changes, each to one column, with the button that adds another. */
export function ActionRows({ title, actions, onChange, empty }: ActionRowsProps) {
  const fields = settableColumns(useColumns());
  const change = (place: number, fields: Partial<GlobalChangeAction>) => onChange(changedAt(actions, place, fields));
  const columns: GridColumn<GlobalChangeAction>[] = [
    {
      head: title,
      cell: ({ field }, place) => (
        <Select
          title={`${title} column ${place + 1}`}
          value={field}
          options={fields}
          onChange={(field) => change(place, { field })}
        />
      ),
    },
    {
      head: ' ',
      width: 110,
      cell: ({ op }, place) => (
        <Select
          title={`${title} operator ${place + 1}`}
          value={op}
          options={globalChangeOperators}
          onChange={(op) => change(place, { op })}
        />
      ),
    },
    {
      head: 'Value',
      cell: ({ value }, place) => (
        <TextInput
          title={`${title} value ${place + 1}`}
          placeholder="value, days or date"
          value={value}
          onChange={(value) => change(place, { value })}
        />
      ),
    },
  ];
  return (
    <>
      <Grid
        label={title}
        columns={columns}
        rows={actions}
        onRemove={(_, place) => onChange(actions.toSpliced(place, 1))}
        removeLabel={`Delete ${title} row`}
        empty={empty}
      />
      <AddButton
        label={`Add ${title} row`}
        onClick={() => onChange([...actions, { field: 'name', op: 'append', value: '' }])}
      />
    </>
  );
}

const settableColumns = remembered((catalogue: readonly ColumnDef[]) =>
  catalogue.filter(({ set }) => set).map(({ id, label }): Choice<string> => [id, label]),
);
