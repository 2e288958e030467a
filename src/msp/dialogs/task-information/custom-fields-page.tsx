/*
 * Shows an input for each custom field that is not calculated and keeps the typed texts in
 * `userFields` of the form, looked up by field name. An edit passes the result of `withText` up
 * through `change`, and the new text comes back with the next render.
 */
import { textOf, withText } from '../../../basics/keyed-texts';
import { allUserFields, isCalculated } from '../../../core/edits/user-fields';
import type { UdfDefinition } from '../../../core/schedule/schedule';
import { UserFieldInput } from '../../../panes/user-field-input';
import { noneYet } from '../../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../../ui/controls/grid';
import type { PageProps } from './page';

export function CustomFieldsPage({ schedule, form: { userFields }, change }: PageProps) {
  const columns: GridColumn<UdfDefinition>[] = [
    { head: 'Custom Field Name', cell: ({ name }) => name },
    {
      head: 'Value',
      cell: ({ name, type }) => (
        <UserFieldInput
          title={name}
          type={type}
          text={textOf(userFields, name)}
          onChange={(text) => change({ userFields: withText(userFields, name, text) })}
        />
      ),
    },
  ];
  // Calculated fields get their values from elsewhere, so there is nothing to type. The field name
  // serves as the row key and so has to be unique.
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
