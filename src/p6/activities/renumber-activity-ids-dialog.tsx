/*
 * Renumbers the selected activities by a prefix, a start, an increment and a digit width. The
 * fields edit one numbering object, which feeds both a preview of the first codes and the edit
 * that OK commits. The preview runs the same renumbering on the schedule at hand and commits
 * nothing.
 */
import { useDeferredValue, useMemo, useState } from 'react';
import { counted } from '../../basics/texts';
import { commitResult, setStatusText } from '../../commands/commit-schedule';
import { type Numbering, numberingFrom, renumberActivities, withNumbering } from '../../core/edits/activity-sets';
import { mostDigits } from '../../core/schedule/activity-ids';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { selectedInTableOrder } from '../../state/table-rows';
import { Field, NumberInput, TextInput } from '../../ui/controls/fields';

/** Gives the selected activities new Activity IDs, in the order in which the table shows them. */
export function RenumberActivityIdsDialog({ schedule }: { schedule: Schedule }) {
  // Nothing behind the dialog changes the selection or the order of the table.
  const [ids] = useState(selectedInTableOrder);
  // Starts from the code of the first selected activity, or from A1000 if none is found. The
  // function form keeps this from running again on later renders.
  const [numbering, setNumbering] = useState(() =>
    numberingFrom(findActivity(schedule.activities, ids[0])?.code ?? 'A1000'),
  );
  const { prefix, start, increment, width } = numbering;
  // Each field passes only its own part, and withNumbering combines it with the numbering of this
  // render.
  const set = (fields: Partial<Numbering>) => setNumbering(withNumbering(numbering, fields));
  // In a large project it takes longer than a key.
  const previewed = useDeferredValue(numbering);
  // Follows the deferred numbering, so typing stays quick while the preview may lag a moment
  // behind.
  const preview = useMemo(() => {
    // The whole selection is renumbered, though only three codes are shown.
    const { activities } = renumberActivities(schedule, ids, previewed).schedule;
    // Looked up by id, as the codes are what changes. Two selected activities give two codes.
    return ids.slice(0, 3).map((id) => findActivity(activities, id)?.code);
  }, [schedule, ids, previewed]);
  const renumber = () => {
    // Takes the numbering in the fields, not the deferred one, so pressing OK before the preview
    // catches up still applies what was typed.
    const result = commitResult((project) => renumberActivities(project, ids, numbering), 'Renumber Activity IDs');
    // Without a result the dialog stays open and keeps the entries.
    if (!result) return;
    closeP6Dialog();
    setStatusText(`Renumbered ${counted(result.changed, 'activity')}.`);
  };
  const foot = (
    <>
      <SideAnswers label="OK" disabled={ids.length === 0} onClick={renumber} />
    </>
  );
  return (
    <P6DialogFrame title="Renumber Activity IDs" foot={foot}>
      <p>
        {ids.length === 0
          ? 'Select the activities to renumber first.'
          : `${counted(ids.length, 'selected activity is', 'selected activities are')} renumbered in the order shown.`}
      </p>
      <div className="halves">
        <Field label="Prefix">
          <TextInput value={prefix} spellCheck={false} onChange={(prefix) => set({ prefix })} />
        </Field>
        <Field label="Start with">
          <NumberInput min={0} value={start} onChange={(start) => set({ start })} />
        </Field>
        <Field label="Increment by">
          <NumberInput min={1} value={increment} onChange={(increment) => set({ increment })} />
        </Field>
        <Field label="Digits (0 = no padding)">
          <NumberInput min={0} max={mostDigits} value={width} onChange={(width) => set({ width })} />
        </Field>
      </div>
      {ids.length > 0 && (
        <p>
          Preview: <b>{preview.join(', ')}…</b>
        </p>
      )}
    </P6DialogFrame>
  );
}
