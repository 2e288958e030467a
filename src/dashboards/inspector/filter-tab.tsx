/*
 * Edits the filter that belongs to one widget, kept in `where` as slices by dimension. The
 * dimension in the select is local state and decides only which values are on show; changing it
 * sends nothing. Pressing a value toggles it in `where` and sends the new slices through
 * `onChange`, and the pressed buttons follow from the widget on the next render.
 */
import { useState } from 'react';
import { dimensionOptions, offeredValues } from '../../core/reports/progress/dimensions';
import { chosenValues, slicedDimension, slicesText, toggleSliceValue } from '../../core/reports/progress/slices';
import type { Slice } from '../../core/reports/widget';
import { fieldToday } from '../../core/schedule/field-names';
import { classNames } from '../../ui/class-names';
import { CheckBox, type Choice, Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { keepingFocus } from '../../ui/focus';
import { isLongList, ValueButtons } from '../widgets/value-buttons';
import './filter-tab.css';
import type { WidgetTabProps } from './tab-props';

/** Restricts a widget to a part of its project, whatever the slicers have chosen. */
export function FilterTab({ widget, schedule, onChange }: WidgetTabProps) {
  const { where = [], ignoreSlicers } = widget;
  // Opens on the first dimension that is filtered already. This is only the starting value: later
  // changes to `where` do not move the select.
  const [dimension, setDimension] = useState(where[0]?.dimension ?? 'wbs1');
  const labels = new Map(dimensionOptions(schedule).map(({ value, label }) => [value, label]));
  // Falls back to the id itself when the schedule offers no such dimension.
  const labelOf = (id: string) => labels.get(fieldToday(schedule, id)) ?? id;
  const filtered = new Set(where.map((slice) => slice.dimension));
  const offered = [...labels.keys()].map((id) => slicedDimension(schedule, where, id));
  // Filtered dimensions are added even if the schedule no longer offers them, so their filters can
  // still be reached. The set drops duplicates, and a dot marks those with a filter.
  const dimensions = [...new Set([...offered, ...filtered])].map(
    (id): Choice<string> => [id, filtered.has(id) ? `${labelOf(id)} •` : labelOf(id)],
  );
  const chosen = chosenValues(where, dimension);
  const values = offeredValues(schedule, dimension, chosen);
  // What is pressed may go with its own press.
  const filterBy = (slices: Slice[]) => keepingFocus(() => onChange({ where: slices.length > 0 ? slices : undefined }));
  // The key on `ValueButtons` starts it afresh for each dimension, so no state carries over.
  // Clearing sends an empty list, which `filterBy` stores as undefined, just as an unticked
  // checkbox is.
  return (
    <>
      <p className="muted">
        Show only part of the project in this widget, whatever the slicer buttons say. Other widgets are not affected.
      </p>
      <Field label="Filter by">
        <Select value={dimension} options={dimensions} onChange={setDimension} />
      </Field>
      <div className={classNames('slicer-frame', isLongList(values) && 'list')}>
        <ValueButtons
          key={dimension}
          values={values}
          chosen={new Set(chosen)}
          onToggle={(value) => filterBy(toggleSliceValue(where, dimension, value))}
          empty="Open the project to list its values."
        />
      </div>
      {where.length > 0 && (
        <p className="active-filter">
          Active: {slicesText(schedule, where)}{' '}
          <button type="button" className="link" onClick={() => filterBy([])}>
            clear
          </button>
        </p>
      )}
      <CheckBox
        label="Ignore the dashboard's slicer buttons"
        checked={ignoreSlicers}
        onChange={(ignores) => onChange({ ignoreSlicers: ignores || undefined })}
      />
    </>
  );
}
