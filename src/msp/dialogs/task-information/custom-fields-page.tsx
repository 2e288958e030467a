import { parseDateText } from '../../../basics/dates';
import { textOf, withText } from '../../../basics/keyed-texts';
import { timeToDateInput } from '../../../basics/time';
import { allUserFields, isCalculated } from '../../../core/edits/user-fields';
import type { UdfDefinition } from '../../../core/schedule/schedule';
import { parseNumber } from '../../../core/schedule/typed-text';
import { AmountInput } from '../../../panes/amount-input';
import { noneYet } from '../../../ui/controls/empty-list';
import { DateInput, NumberInput, TextInput } from '../../../ui/controls/fields';
import { Grid, type GridColumn } from '../../../ui/controls/grid';
import type { PageProps } from './page';

export function CustomFieldsPage({ schedule, form: { userFields }, change }: PageProps) {
  const columns: GridColumn<UdfDefinition>[] = [
    { head: 'Custom Field Name', cell: ({ name }) => name },
    {
      head: 'Value',
      cell: (field) => (
        <ValueField
          field={field}
          value={textOf(userFields, field.name)}
          onChange={(text) => change({ userFields: withText(userFields, field.name, text) })}
        />
      ),
    },
  ];
  return (
    <Grid
      label="Custom fields"
      columns={columns}
      rows={allUserFields(schedule).filter((field) => !isCalculated(field))}
      keyOf={({ name }) => name}
      empty={noneYet('custom fields', 'Project › Custom Fields makes them.')}
    />
  );
}

interface ValueFieldProps {
  field: UdfDefinition;
  value: string;
  onChange: (text: string) => void;
}

/** A text that was kept as another type of field, or comes from a file, may be no number and no date. */
function ValueField({ field: { name, type }, value, onChange }: ValueFieldProps) {
  const day = parseDateText(value);
  const number = parseNumber(value);
  if (type === 'date' && (value === '' || day !== null)) {
    return <DateInput title={name} value={day} onChange={(typed) => onChange(timeToDateInput(typed))} />;
  }
  if ((type === 'cost' || type === 'number') && (value === '' || number !== null)) {
    const Input = type === 'cost' ? AmountInput : NumberInput;
    return (
      <Input title={name} value={number} onChange={(typed) => onChange(String(typed))} onClear={() => onChange('')} />
    );
  }
  return <TextInput title={name} value={value} onChange={onChange} />;
}
