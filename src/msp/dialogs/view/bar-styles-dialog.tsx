/*
 * Lets the user set the chart colours and the text size on two tabs. Both are copied from the
 * stored format into local state at opening, edited there, and written back together by OK,
 * whichever tab is open. Colours that were not chosen are left out of the state and looked up for
 * display only.
 */
import { useState } from 'react';
import { fieldsNamedBy } from '../../../panes/field-columns';
import { defaultBarColors, defaultFontSize, fontSizes } from '../../../state/msp-settings';
import { closeMspDialog, mspUiStore } from '../../../state/msp-ui-store';
import { Select } from '../../../ui/controls/choices';
import { ColorInput } from '../../../ui/controls/fields';
import { Grid, type GridColumn } from '../../../ui/controls/grid';
import { ToolButton } from '../../../ui/controls/tool-button';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';
import './bar-styles.css';

const tabs = [
  ['bars', 'Bar Styles'],
  ['text', 'Text Styles'],
] as const;

type BarStyleKey = keyof typeof defaultBarColors;

/**
 * The order here is the order of the rows in the table.
 */
const barStyleItems: readonly (readonly [key: BarStyleKey, label: string])[] = [
  ['task', 'Task'],
  ['critical', 'Critical task'],
  ['manual', 'Manual task'],
  ['progress', 'Progress'],
  ['summary', 'Summary'],
  ['milestone', 'Milestone'],
  ['baseline', 'Baseline'],
  ['slack', 'Total slack'],
  ['link', 'Link lines'],
];

const field = fieldsNamedBy<(typeof barStyleItems)[number]>();

/** The colours of the chart, and the size of the texts in it and in the sheet. They belong to the user, not to a project. */
export function BarStylesDialog() {
  // Read without subscribing, as the values only fill the first state below.
  const { format, dialogTab, setFormat } = mspUiStore.getState();
  const [tab, setTab] = useState<(typeof tabs)[number][0]>(dialogTab === 'text' ? 'text' : 'bars');
  // Holds just the colours that were set; a missing key means the usual one, so an empty object
  // resets them all.
  const [colors, setColors] = useState(format.colors ?? {});
  const [fontSize, setFontSize] = useState(format.fontSize ?? defaultFontSize);
  // Resets the open tab alone, and only in the dialog: OK still has to confirm it.
  const reset = () => (tab === 'bars' ? setColors({}) : setFontSize(defaultFontSize));
  const save = () => {
    // The default size is stored as undefined, the same as never having chosen one, and opening
    // the dialog turns that back into the default.
    setFormat({ colors, fontSize: fontSize === defaultFontSize ? undefined : fontSize });
    closeMspDialog();
  };
  const columns: GridColumn<(typeof barStyleItems)[number]>[] = [
    { head: 'Name', cell: ([, label]) => label },
    field({ head: 'Colour', width: 80 }, ColorInput, ([key, label]) => ({
      title: `${label} colour`,
      value: colors[key] ?? usualColor(key),
      // Copies the object, as React would not render again for the same one changed in place.
      onChange: (color) => setColors({ ...colors, [key]: color }),
    })),
  ];
  return (
    <MspDialogFrame
      title={tabs.find(([key]) => key === tab)![1]}
      width={480}
      onOk={save}
      tabs={tabs}
      tab={tab}
      onTab={setTab}
      extra={<ToolButton label="Reset" onClick={reset} />}
    >
      {tab === 'bars' ? (
        <div className="bar-styles">
          <Grid label="Bar styles" columns={columns} rows={barStyleItems} />
        </div>
      ) : (
        <FormRow label="Size (all text):" wide>
          <Select value={fontSize} options={fontSizes.map((size) => [size, `${size}`])} onChange={setFontSize} />
        </FormRow>
      )}
    </MspDialogFrame>
  );
}

/** Some go by the theme. */
function usualColor(key: BarStyleKey): string {
  // The key 'link' reads `--msp-link` from the root element. A property that is not set comes back
  // as an empty string and not as null, hence `||`; `trim` removes the space that may stand before
  // a value.
  return getComputedStyle(document.documentElement).getPropertyValue(`--msp-${key}`).trim() || defaultBarColors[key];
}
