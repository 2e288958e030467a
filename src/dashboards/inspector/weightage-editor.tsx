/*
 * Lets the user enter a weight for each group of the widget's current dimension. `WeightageEditor`
 * finds the dimension and shows the total, and `WeightRows` lists the groups in a grid and sends
 * each entry out as a new `weightage`. Changing the dimension remounts the rows through their key,
 * which forgets the selected group.
 */
import { useState } from 'react';
import { offeredValues } from '../../core/reports/progress/dimensions';
import { enteredWeight, totalEntered, withEnteredWeight } from '../../core/reports/progress/weightage';
import { widgetGrouping } from '../../core/reports/widgets/widget-basis';
import { fieldsNamedBy } from '../../panes/field-columns';
import { FieldGroup } from '../../ui/controls/choices';
import { NumberInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import type { WidgetTabProps } from './tab-props';
import './weightage-editor.css';

/** The weight of each group in per cent, in place of the weights of its activities. */
export function WeightageEditor(props: WidgetTabProps) {
  const { dimension, weightage } = widgetGrouping(props.widget);
  return (
    <FieldGroup label="Weightage %">
      <p className="muted">(leave all blank to weight by the basis above)</p>
      <div className="weightage">
        <WeightRows key={dimension} {...props} dimension={dimension} />
      </div>
      {weightage && <p>Total entered: {totalEntered(weightage)}%</p>}
    </FieldGroup>
  );
}

function WeightRows({ widget, schedule, onChange, dimension }: WidgetTabProps & { dimension: string }) {
  const { weightage } = widget;
  // The selected group, undefined until a row is chosen. It is added to the rows below, since
  // clearing its weight could otherwise remove the row in the middle of typing.
  const [current, setCurrent] = useState<string>();
  // A group that is there only for its weight stays while that is typed.
  const typedInto = current === undefined ? [] : [current];
  const enter = (group: string, weight: number | null) =>
    onChange({ weightage: withEnteredWeight(weightage, group, weight) });
  const columns: GridColumn<string>[] = [
    { head: 'Group', cell: (group) => group },
    field({ head: 'Weight', scale: '%', width: 84, align: 'right' }, NumberInput, (group) => ({
      min: 0,
      step: 0.5,
      value: enteredWeight(weightage, group),
      // Negative input is raised to zero: -5 is entered as 0.
      onChange: (weight) => enter(group, Math.max(0, weight)),
      // A blank is passed as null, which keeps it apart from an entered 0.
      onClear: () => enter(group, null),
    })),
  ];
  return (
    <Grid
      label="Weightage %"
      columns={columns}
      rows={offeredValues(schedule, dimension, [...Object.keys(weightage ?? {}), ...typedInto])}
      keyOf={(group) => group}
      isSelected={(group) => group === current}
      onSelect={setCurrent}
      isLong
      empty="Open the project to list its values."
    />
  );
}

const field = fieldsNamedBy((group: string) => group);
