/*
 * Assigns a code value to the selected activities, or removes the code when the value is left
 * empty. The type and the value are free text with suggestions, and those for the value depend on
 * the type typed above. Assigning commits the change, closes the dialog and reports the result, in
 * that order.
 */
import { useState } from 'react';
import { counted } from '../../basics/texts';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { assignActivityCode } from '../../core/edits/assigning';
import { collectActivityCodeTypes } from '../../core/edits/code-types';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers } from '../../panes/dialog/side-buttons';
import { loadSharedActivityCodes } from '../../state/code-dictionaries';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { selectedInTableOrder } from '../../state/table-rows';
import { Field } from '../../ui/controls/fields';
import { SuggestingInput } from '../../ui/controls/suggesting-input';

/** Gives all selected activities a value of one code type, or takes it from them. */
export function AssignActivityCodesDialog({ schedule }: { schedule: Schedule }) {
  // Read once on opening, so the title, the change and the report speak of the same activities
  // even if the selection changes meanwhile.
  const [selected] = useState(selectedInTableOrder);
  // Also collected once, from the schedule and the shared codes together, so the suggestions stay
  // put while the dialog is open.
  const [types] = useState(() => collectActivityCodeTypes(schedule, loadSharedActivityCodes()));
  // Starts with the first type. With no types the name is empty, which disables Assign.
  const [type, setType] = useState(types.at(0)?.name ?? '');
  const [value, setValue] = useState('');
  // Used trimmed for the lookup and the change, while the field keeps the text as typed. A name
  // that matches no type only leaves the value without suggestions.
  const name = type.trim();

  const assign = () => {
    const change = (project: Schedule) => assignActivityCode(project, selected, name, value.trim(), types);
    // If the commit does not go through, the dialog stays open with its input.
    if (!commitSchedule(change, `Assign code ${name}`)) return;
    closeP6Dialog();
    // Spaces alone count as empty here, just as the trimmed value does in the change itself.
    const done = value.trim() === '' ? `Removed ${name} from` : `Assigned ${name} ${value.trim()} to`;
    setStatusText(`${done} ${counted(selected.length, 'activity')}.`);
  };
  const foot = (
    <>
      <SideAnswers
        label="Assign"
        kind="ok"
        disabled={name === '' || selected.length === 0}
        onClick={assign}
        cancel="Close"
      />
    </>
  );
  return (
    <P6DialogFrame title={`Assign Activity Codes – ${counted(selected.length, 'activity')}`} foot={foot}>
      <Field label="Activity Code type">
        <SuggestingInput
          list="assigned-code-types"
          suggestions={() => types.map((one) => [one.name, ''])}
          value={type}
          onChange={setType}
        />
      </Field>
      <Field label="Code value (empty removes it)">
        <SuggestingInput
          list="assigned-code-values"
          suggestions={() =>
            (types.find((one) => one.name === name)?.values ?? []).map((one) => [one.value, one.description ?? ''])
          }
          value={value}
          onChange={setValue}
        />
      </Field>
    </P6DialogFrame>
  );
}
