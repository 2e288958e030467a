/*
 * Edits the box template straight in networkBoxStore and keeps no draft: a choice goes through
 * set, and the dialog renders again from the changed store. Close therefore has nothing left to
 * save or to undo.
 */
import { ColumnSelect } from '../../panes/column-select';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { Field } from '../../ui/controls/fields';
import { defaultNetworkBox, leastBoxWidth, mostBoxWidth, networkBoxStore } from './network-box-store';

/**
 * The place of a label is the place of its column in fields. A fifth label would need a fifth
 * field, as fields.with throws a RangeError for a place beyond the end.
 */
const lines = ['Line 1 (bold)', 'Line 2', 'Line 3', 'Line 3 (continued)'];

/** Chooses what the boxes of the activity network show; every choice counts at once. */
export function NetworkBoxTemplateDialog() {
  const { fields, width, set } = networkBoxStore.useValue((state) => state);
  // Default hands over a whole template, so columns and width are replaced together, and the
  // dialog stays open.
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideButton label="Default" onClick={() => set(defaultNetworkBox)} />
    </>
  );
  return (
    <P6DialogFrame title="Activity Network – Box Template" width={560} help="activity-network" foot={foot}>
      <div className="form-lines wide">
        {lines.map((label, line) => (
          <Field key={label} label={label}>
            <ColumnSelect
              none="(blank)"
              value={fields[line]}
              onChange={(id) => set({ fields: fields.with(line, id) })}
            />
          </Field>
        ))}
        <Field label="Box width">
          <span className="p6n-width">
            <input
              type="range"
              min={leastBoxWidth}
              max={mostBoxWidth}
              step={10}
              value={width}
              onChange={({ target }) => set({ width: target.valueAsNumber })}
            />
            <output>{width}px</output>
          </span>
        </Field>
      </div>
      <p className="muted">
        Boxes keep the colour of their status (blue complete, red critical, green other). The template is kept for this
        device.
      </p>
    </P6DialogFrame>
  );
}
