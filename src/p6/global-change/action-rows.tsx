/*
 * Shows a list of changes as a grid with a column, an operator and a value in each row. It holds
 * no state of its own: an edit, a removal or an addition builds a new list and hands it to
 * onChange, and the rows change once the caller passes that list back. The catalogue of columns
 * supplies the choices and decides which operators a row offers.
 */
import { changedAt } from '../../basics/lists';
import { remembered } from '../../basics/remembered';
import type { ColumnDef } from '../../core/fields/column';
import {
  actionOn,
  changeOperatorLabels,
  changeOperators,
  type GlobalChangeAction,
} from '../../core/fields/global-change';
import { useColumns } from '../../panes/column-select';
import { fieldColumns } from '../../panes/field-columns';
import { AddButton } from '../../ui/controls/add-button';
import { type Choice, Select } from '../../ui/controls/choices';
import { Grid } from '../../ui/controls/grid';

interface ActionRowsProps {
  /** When the changes are made: "Then" or "Else". */
  title: string;
  actions: readonly GlobalChangeAction[];
  onChange: (actions: GlobalChangeAction[]) => void;
  empty: string;
}

/** A list of changes, each to one column, with the button that adds another. */
export function ActionRows({ title, actions, onChange, empty }: ActionRowsProps) {
  const catalogue = useColumns(actions.map(({ field }) => field));
  const columnOf = (id: string) => catalogue.find((column) => column.id === id);
  const { field, text } = fieldColumns<GlobalChangeAction>((_, fields, place) =>
    onChange(changedAt(actions, place, fields)),
  );
  const columns = [
    field({ head: `${title} column`, scale: title }, Select<string>, (action, place) => ({
      value: action.field,
      options: settableColumns(catalogue),
      // Another column may not suit the old operator or value, so actionOn makes the whole action
      // anew instead of merging in one field. The column is found because the options come from
      // this same catalogue.
      onChange: (id) => onChange(actions.with(place, actionOn(columnOf(id)!, action))),
    })),
    field({ head: `${title} operator`, scale: ' ', width: 110 }, Select<GlobalChangeAction['op']>, (action, place) => ({
      value: action.op,
      options: changeOperators(action, columnOf(action.field)).map((op) => [op, changeOperatorLabels[op]] as const),
      // Merges the operator alone, so the column and the value stay as they are.
      onChange: (op) => onChange(changedAt(actions, place, { op })),
    })),
    { ...text(`${title} value`, 'value', undefined, { placeholder: 'value, days or date' }), scale: 'Value' },
  ];
  // Rows are known by their place, not by an id, so two equal rows can still be edited and removed
  // one at a time.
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

/**
 * A column without a setter cannot be written to, so it is not offered.
 */
const settableColumns = remembered((catalogue: readonly ColumnDef[]) =>
  catalogue.filter(({ set }) => set).map(({ id, label }): Choice<string> => [id, label]),
);
