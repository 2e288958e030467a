/*
 * Lists the user fields in a grid that edits them in place, with a form for new ones beneath and,
 * while an indicator field is selected, the editor of its condition. The selected name is the only
 * state kept here. The fields are derived from the schedule in the props, and edits are committed
 * as functions of the project, so a change shows once a new schedule is passed in.
 */
import { useState } from 'react';
import { counted } from '../../basics/texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import {
  activitiesWithUserField,
  allUserFields,
  changeUserField,
  deleteUserField,
  hasFormula,
  isCalculated,
  withFieldType,
  withFormula,
} from '../../core/edits/user-fields';
import type { Schedule, UdfDefinition } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { fieldsNamedBy } from '../../panes/field-columns';
import { FormulaInput } from '../../panes/formula-input';
import { Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { IndicatorCondition } from './indicator-condition';
import { fieldTypeChoices, NewFieldForm } from './new-field-form';

/** Maintains the user fields of activities: their types, formulas and conditions. */
export function UserDefinedFieldsDialog({ schedule }: { schedule: Schedule }) {
  // Holds a name and not a definition, because a definition kept from an earlier schedule would be
  // out of date after the next edit. The form sets it too, so a newly added field is selected at
  // once.
  const [chosen, setChosen] = useState<string | null>(null);
  const fields = allUserFields(schedule);
  // A field that no activity has a value for may be absent from the map, which counts as 0.
  const countOf = (name: string) => activitiesWithUserField(schedule.activities).get(name) ?? 0;
  // Undefined when nothing is chosen or the chosen field has been deleted. The condition editor
  // then disappears without the state having to be cleared.
  const current = fields.find(({ name }) => name === chosen);

  // The edit receives the field as the project being committed has it, not the one that was drawn.
  const change = (name: string, edit: (field: UdfDefinition) => UdfDefinition, label: string) =>
    commitSchedule((project) => changeUserField(project, name, edit), label);
  const remove = async (name: string) => {
    const question = `Delete ${name} and its values on ${counted(countOf(name), 'activity')}?`;
    // The values on the activities go with the field, hence the count in the question. Any falsy
    // answer ends here, before anything is changed.
    if (!(await scheduleIfConfirmed(question))) return;
    commitSchedule((project) => deleteUserField(project, name), 'Delete UDF');
  };

  const columns: GridColumn<UdfDefinition>[] = [
    { head: 'Title', cell: ({ name }) => name },
    field({ head: 'Data type', width: 100 }, Select<UdfDefinition['type']>, ({ name, type }) => ({
      value: type,
      options: fieldTypeChoices,
      onChange: (next) => change(name, (field) => withFieldType(field, next), 'UDF type'),
    })),
    {
      head: 'Formula / condition',
      width: 290,
      // The parameter hides the helper named field, which is defined at the end. Types with a
      // formula get an input, indicators a button, and the others a dash.
      cell: (field) => {
        const { name, type, indicatorRule } = field;
        if (hasFormula(type)) {
          const take = (typed: string) => change(name, (now) => withFormula(now, typed), 'UDF formula');
          return <FormulaInput title={`Formula of ${name}`} field={field} schedule={schedule} onChange={take} />;
        }
        // From here on the type is indicator. The button only selects the field, which brings up
        // the condition editor below the grid. A missing rule and one with an empty field both
        // read as set by hand.
        if (type !== 'indicator') return '–';
        return (
          <button type="button" className="link" onClick={() => setChosen(name)}>
            {indicatorRule?.field ? `Based on ${indicatorRule.field}` : 'Set by hand – define condition…'}
          </button>
        );
      },
    },
    {
      head: 'Activities with a value',
      width: 160,
      align: 'right',
      // Calculated fields show a word in place of a number, and the activities are not counted for
      // them.
      cell: (field) => (isCalculated(field) ? <span className="muted">calculated</span> : countOf(field.name)),
    },
  ];
  // The key on the condition editor makes React build a new one when another indicator field is
  // selected, so no input state carries over between fields.
  return (
    <P6DialogFrame title="User Defined Fields – Activities" width={1040}>
      <Grid
        label="User defined fields"
        columns={columns}
        rows={fields}
        keyOf={({ name }) => name}
        isSelected={({ name }) => name === chosen}
        onSelect={({ name }) => setChosen(name)}
        onRemove={({ name }) => remove(name)}
        removeLabel={({ name }) => `Delete ${name}`}
        empty={noneYet('user defined fields', 'Type a title below and press Add.')}
        height={260}
      />
      <NewFieldForm taken={fields} onAdd={setChosen} />
      {current?.type === 'indicator' && <IndicatorCondition key={current.name} field={current} schedule={schedule} />}
      <p className="muted">
        A formula calculates a number or cost UDF from other columns, e.g. <code>[Budgeted Total Cost] * 0.05</code> or{' '}
        <code>max([Total Float], 0)</code>. Operators + − × ÷, brackets, and min, max, abs, round. Calculated fields are
        read-only and are exported to XER as values. New fields appear in Columns, Filters, Group and Sort and Global
        Change.
      </p>
    </P6DialogFrame>
  );
}

/**
 * Names the inputs of a row by its field's title, which is also the row's key in the grid.
 */
const field = fieldsNamedBy(({ name }: UdfDefinition) => name);
