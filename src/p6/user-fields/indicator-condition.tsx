/*
 * Edits the rule by which an indicator field takes its colour from another column: the column it
 * is based on, an ordered list of comparisons, and an optional colour for the rest. The component
 * keeps no state. Each control builds a complete next rule from the one in the props and commits
 * it through change, so the result is seen when a new schedule comes back in.
 */
import { changedAt } from '../../basics/lists';
import { commitTyping } from '../../commands/commit-schedule';
import { changeUserField, ruleOnField, withIndicatorRule } from '../../core/edits/user-fields';
import { formulaColumns } from '../../core/fields/formula-fields';
import { indicatorIcons } from '../../core/fields/labels';
import type { IndicatorColor, IndicatorRule, Schedule, UdfDefinition } from '../../core/schedule/schedule';
import { fieldsNamedBy } from '../../panes/field-columns';
import { AddButton } from '../../ui/controls/add-button';
import { plainChoices } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { Field, NumberInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { RemovalButton } from '../../ui/controls/removal-button';
import { DetailTabs } from '../../ui/controls/tabs';

type Condition = IndicatorRule['rules'][number];

/** Colours come from comparing with a number, which a date is not. */
function fieldChoices(schedule: Schedule): Choice<string>[] {
  const figures = formulaColumns(schedule).filter(({ type }) => type !== 'date');
  // The label is also the value, so a rule refers to its column by label. The empty value stands
  // for no column at all.
  return [['', '(none: set by hand)'], ...figures.map(({ label }): Choice<string> => [label, label])];
}

const operatorChoices = plainChoices(['<', '<=', '=', '>=', '>']);
const colorChoices = (Object.entries(indicatorIcons) as [IndicatorColor, string][]).map(
  ([color, icon]): Choice<IndicatorColor> => [color, `${icon} ${color}`],
);
/**
 * Blank is offered for the last row only; a condition must name a colour.
 */
const colorChoicesWithBlank: readonly Choice<IndicatorColor | ''>[] = [['', '(blank)'], ...colorChoices];

interface IndicatorConditionProps {
  field: UdfDefinition;
  schedule: Schedule;
}

/** What decides the colour of an indicator field. */
export function IndicatorCondition({ field: { name, indicatorRule }, schedule }: IndicatorConditionProps) {
  // A field without a rule is treated as having an empty one, which hides the grid below. Nothing
  // is stored until something is changed.
  const rule = indicatorRule ?? { field: '', rules: [] };
  const { rules, otherwise = '' } = rule;
  // The edit looks the field up by name in the project being committed, while next was built from
  // the rule in the props. Only typing passes typedInto; picks and presses leave it undefined.
  const change = (next: IndicatorRule, typedInto?: string) =>
    commitTyping(
      (project) => changeUserField(project, name, (field) => withIndicatorRule(field, next)),
      'Indicator rule',
      typedInto,
    );
  // Replaces just the given parts of one condition: { op: '<' } at place 1 leaves the value and
  // colour of the second condition alone.
  const changeCondition = (place: number, fields: Partial<Condition>, typedInto?: string) =>
    change({ ...rule, rules: changedAt(rules, place, fields) }, typedInto);
  const setOtherwise = (color: IndicatorColor | '') => {
    // Blank is stored by leaving the key out, not as an empty string. Reading such a rule gives ''
    // again through the default above.
    const { otherwise: _old, ...rest } = rule;
    change(color === '' ? rest : { ...rest, otherwise: color });
  };

  // The last row is for what meets no condition.
  const columns: GridColumn<Condition | null>[] = [
    {
      head: `If ${rule.field} is`,
      width: 240,
      // The last row comes in as null, which each cell has to test for. Places count from 0 and
      // titles from 1, so the first condition has "Operator 1".
      cell: (condition, place) =>
        condition ? (
          <Select
            title={`Operator ${place + 1}`}
            value={condition.op}
            options={operatorChoices}
            onChange={(op) => changeCondition(place, { op })}
          />
        ) : (
          'Otherwise'
        ),
    },
    field(
      { head: 'Value', align: 'right' },
      NumberInput,
      (condition, place) =>
        condition && {
          value: condition.value,
          // Place and field name together tell the inputs apart: the first value of a field named
          // Risk gives "Indicator value 0 Risk".
          onChange: (value) => changeCondition(place, { value }, `Indicator value ${place} ${name}`),
        },
    ),
    {
      head: 'Show',
      width: 160,
      cell: (condition, place) =>
        condition ? (
          <Select
            title={`Colour ${place + 1}`}
            value={condition.color}
            options={colorChoices}
            onChange={(color) => changeCondition(place, { color })}
          />
        ) : (
          <Select title="Colour otherwise" value={otherwise} options={colorChoicesWithBlank} onChange={setOtherwise} />
        ),
    },
    {
      head: '',
      width: 34,
      align: 'center',
      // The null row gets no button, so "Otherwise" cannot be removed. toSpliced returns a copy,
      // which leaves the array in the schedule untouched.
      cell: (condition, place) =>
        condition && (
          <RemovalButton
            title={`Delete condition ${place + 1}`}
            onRemove={() => change({ ...rule, rules: rules.toSpliced(place, 1) })}
          />
        ),
    },
  ];
  // Conditions appear only once a column is chosen. A new one goes to the end and is thus checked
  // last: if "at least 0" stands above "at least 10", a value of 12 takes the colour of the first
  // and the second is never reached.
  const condition = (
    <>
      <Field label="Based on field">
        <Select
          value={rule.field}
          options={fieldChoices(schedule)}
          onChange={(field) => change(ruleOnField(rule, field))}
        />
      </Field>
      {rule.field !== '' && (
        <>
          <Grid label="Conditions" columns={columns} rows={[...rules, null]} />
          <AddButton
            label="Add condition"
            onClick={() => change({ ...rule, rules: [...rules, { op: '>=', value: 0, color: 'Blue' }] })}
          />
        </>
      )}
      <p className="muted">
        Conditions are checked from the top; the first one met sets the colour. Durations and float are in days.
      </p>
    </>
  );
  return <DetailTabs tabs={[[`Indicator condition – ${name}`, condition]]} />;
}

/**
 * Set when the module loads, so it is ready before the component above first renders.
 */
const field = fieldsNamedBy<Condition | null>();
