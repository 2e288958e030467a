import { changedAt } from '../../basics/lists';
import { remembered } from '../../basics/remembered';
import type { ColumnDef } from '../../core/fields/column';
import type { GlobalChangeAction } from '../../core/fields/global-change';
import { useColumns } from '../../panes/column-select';
import { fieldColumns } from '../../panes/field-columns';
import { AddButton } from '../../ui/controls/add-button';
import type { Choice } from '../../ui/controls/choices';
import { Grid } from '../../ui/controls/grid';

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
  const { choice, text } = fieldColumns<GlobalChangeAction>((_, fields, place) =>
    onChange(changedAt(actions, place, fields)),
  );
  const columns = [
    { ...choice(`${title} column`, 'field', fields), scale: title },
    { ...choice(`${title} operator`, 'op', globalChangeOperators, 110), scale: ' ' },
    { ...text(`${title} value`, 'value', undefined, { placeholder: 'value, days or date' }), scale: 'Value' },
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
