import { RecordKeys } from '../../basics/ids';
import { aColor } from '../../basics/shapes';
import { changeCodeValue, isFreeValue } from '../../core/edits/code-type-edits';
import type { CodeType, CodeValue } from '../../core/schedule/schedule';
import { CellText, fieldsNamedBy } from '../../panes/field-columns';
import { noneYet } from '../../ui/controls/empty-list';
import { ColorInput, SettledInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import type { SaveCodeTypes } from './use-activity-codes';

interface CodeValueTableProps {
  type: CodeType;
  /** How many activities have each value. */
  counts: ReadonlyMap<string, number> | undefined;
  onSave: SaveCodeTypes;
}

/** The values of an activity code type. They are sorted, so another name may move a row, and the focus goes with it. */
export function CodeValueTable({ type, counts, onSave }: CodeValueTableProps) {
  const change = (value: CodeValue, fields: Partial<CodeValue>, label: string, field?: string) => {
    const edit = changeCodeValue(type, value, { ...value, ...fields });
    rowKeys.handOn(value, edit.now!.values[type.values.indexOf(value)]);
    onSave(edit, `${label} ${type.name}`, field && `${field} ${rowKeys.keyOf(value)}`);
  };
  const rename = (value: CodeValue, typed: string) => {
    const text = typed.trim();
    if (isFreeValue(type, text)) change(value, { value: text }, 'Code value');
  };
  const columns: GridColumn<CodeValue>[] = [
    field({ head: 'Code value', width: 130 }, SettledInput, (value) => ({
      value: value.value,
      onChange: (typed) => rename(value, typed),
    })),
    field({ head: 'Description' }, CellText, (value) => ({
      value: value.description ?? '',
      onChange: (description) => change(value, { description }, 'Code desc', 'description'),
    })),
    field({ head: 'Color', width: 60 }, ColorInput, (value) => ({
      value: shownColor(value),
      onChange: (color) => change(value, { color }, 'Code color'),
    })),
    { head: 'Activities', width: 76, align: 'right', cell: ({ value }) => counts?.get(value) ?? 0 },
  ];
  return (
    <div className="code-values">
      <Grid
        label={`Values of ${type.name}`}
        columns={columns}
        rows={type.values}
        keyOf={rowKeys.keyOf}
        onRemove={(value) => onSave(changeCodeValue(type, value, null), 'Delete code value')}
        removeLabel={({ value }) => `Delete ${value}`}
        empty={noneYet('values', 'Type one below and press Add value.')}
        isLong
      />
    </div>
  );
}

const field = fieldsNamedBy(({ value }: CodeValue) => value);

/** The colour of a value as a picker can show it. */
export function shownColor({ color }: CodeValue): string {
  return aColor(color) ?? '#cccccc';
}

/** What tells a value from the others of its type, whatever it is called. */
const rowKeys = new RecordKeys<CodeValue>();
