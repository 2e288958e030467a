import { fieldColumns } from '../../panes/field-columns';
import { AddButton } from '../../ui/controls/add-button';
import { FieldGroup } from '../../ui/controls/choices';
import { Grid, type GridColumn } from '../../ui/controls/grid';

/** What a planner adds to the chart: a curtain, a note or a bar. */
interface Addition {
  id: string;
  show: boolean;
  color: string;
}

interface AdditionListProps<Item> {
  label: string;
  /** One of them, as in "Add curtain". */
  noun: string;
  hint: string;
  /** Why one of them cannot be drawn as it stands. */
  fault?: string | undefined;
  /** All that the layout has, which `onChange` gives back with one changed. */
  items: readonly Item[];
  /** Where only some of them are listed. */
  listed?: readonly Item[];
  /** The columns between "Show" and "Colour". */
  columns: (
    makers: ReturnType<typeof fieldColumns<Item>>,
    change: (item: Item, fields: Partial<Item>) => void,
  ) => GridColumn<Item>[];
  make: () => Item;
  onChange: (items: Item[]) => void;
}

/** The additions of one kind, one to a row, over the button that makes another. */
export function AdditionList<Item extends Addition>(props: AdditionListProps<Item>) {
  const { label, noun, hint, fault, items, listed = items, make, onChange } = props;
  const change = (item: Addition, fields: Partial<Item> | Partial<Addition>) =>
    onChange(items.map((other) => (other === item ? { ...other, ...fields } : other)));
  const { check, text } = fieldColumns<Addition>(change);
  const columns: GridColumn<Item>[] = [
    check('Show', 'show', 56),
    ...props.columns(fieldColumns<Item>(change), change),
    text('Colour', 'color', 66, { type: 'color' }),
  ];
  return (
    <FieldGroup label={label}>
      {listed.length > 0 && (
        <Grid
          label={label}
          columns={columns}
          rows={listed}
          keyOf={({ id }) => id}
          onRemove={(item) => onChange(items.filter((other) => other !== item))}
        />
      )}
      {fault && (
        <p className="bad" role="alert">
          {fault}
        </p>
      )}
      <AddButton label={`Add ${noun}`} hint={hint} onClick={() => onChange([...items, make()])} />
    </FieldGroup>
  );
}
