/*
 * Shows the settings of the Gantt chart and writes each change straight to the layout store, so
 * there is no draft to apply or discard. The two tables of switches name the layout fields that
 * they control, and one helper turns either table into check boxes. Labels and row height have
 * selects of their own, while curtains, notes and custom bars are left to editors that use the
 * same store.
 */
import { ColumnSelect } from '../../panes/column-select';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { CheckBox, type Choice, FieldGroup, Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { CurtainsAndTextsEditor } from './curtains-and-texts-editor';
import { CustomBars } from './custom-bars';

/**
 * Each entry is a field of the layout's `bars`, a label and a hint. `as const` keeps the field
 * names as literal types, so a name that `bars` lacks fails to compile at `bars[name]`.
 */
const barSwitches = [
  ['actual', 'Actual Work', 'blue, from actual start to the data date'],
  ['remaining', 'Remaining Work', 'green, from the data date to finish'],
  ['critical', 'Critical Remaining Work', 'red when the activity is critical'],
  ['baseline', 'Project Baseline', 'thin bar under each activity'],
  ['float', 'Total Float', 'line from finish to late finish'],
] as const;

const chartSwitches = [
  ['summaryBars', 'Summary bars', 'on WBS and group bands'],
  ['relationships', 'Relationship lines', 'predecessor to successor, critical in red'],
  ['dataDateLine', 'Data date line', undefined],
  ['progressLine', 'Progress line', "joins each activity's progress point to the data date"],
  ['legend', 'Legend', 'a key to the bar colours in the chart'],
] as const;

/**
 * Pairs the stored number with its text, so 24 becomes `[24, '24px']`.
 */
const rowHeights = [18, 20, 24, 28, 34].map((height): Choice<number> => [height, `${height}px`]);

/** Sets what the Gantt chart draws. Every change goes into the layout at once. */
export function BarChartOptionsDialog() {
  // The setters are taken without subscribing; the line below subscribes, so the controls follow
  // the layout after each change.
  const { set, setBars } = p6LayoutStore.getState();
  const { bars, rowHeight } = p6LayoutStore.useValue(({ layout }) => layout);
  // The same `name` reads the switch and writes it back, so a new switch needs only a table entry
  // and a matching layout field.
  const switches = (list: typeof barSwitches | typeof chartSwitches) => (
    <div className="stack">
      {list.map(([name, label, hint]) => (
        <CheckBox
          key={name}
          label={label}
          hint={hint}
          checked={bars[name]}
          onChange={(isOn) => setBars({ [name]: isOn })}
        />
      ))}
    </div>
  );
  return (
    <P6DialogFrame title="Bar Chart Options" width={960}>
      <FieldGroup label="Bars">
        <div className="halves">
          {switches(barSwitches)}
          {switches(chartSwitches)}
        </div>
      </FieldGroup>
      <CurtainsAndTextsEditor />
      <CustomBars />
      <div className="halves narrow-last">
        <FieldGroup label="Bar labels">
          <div className="halves">
            <Field label="Right of bar">
              <ColumnSelect none="(none)" value={bars.rightLabel} onChange={(rightLabel) => setBars({ rightLabel })} />
            </Field>
            <Field label="Inside bar">
              <ColumnSelect
                none="(none)"
                value={bars.insideLabel}
                onChange={(insideLabel) => setBars({ insideLabel })}
              />
            </Field>
          </div>
        </FieldGroup>
        <FieldGroup label="Rows">
          <Field label="Row height">
            <Select value={rowHeight} options={rowHeights} onChange={(rowHeight) => set({ rowHeight })} />
          </Field>
        </FieldGroup>
      </div>
    </P6DialogFrame>
  );
}
