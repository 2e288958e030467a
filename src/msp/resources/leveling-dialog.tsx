/*
 * Edits the leveling options of the project and can start the leveling with them. The form is the
 * one read at the opening with the changed fields laid over it, and only those changes are handed
 * on. OK commits them as options, while Level All passes them to the leveling command and waits
 * for it. Either way the dialog closes only on success.
 */
import { useState } from 'react';
import { commitSchedule } from '../../commands/commit-schedule';
import { levelByForm } from '../../commands/tasks/project/leveling';
import { type LevelingForm, levelingFormOf, withLevelingForm } from '../../core/tasks/project/leveling-form';
import { closeMspDialog, mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { CheckBox, type Choice, FieldGroup } from '../../ui/controls/choices';
import { formFields } from '../dialogs/form-fields';
import { MspDialogFrame } from '../dialogs/msp-dialog-frame';

const orders: readonly Choice<LevelingForm['order']>[] = [
  ['id', 'ID Only'],
  ['standard', 'Standard'],
  ['priority', 'Priority, Standard'],
];
/** Offered only where the project has another order, as other layouts can give it. */
const storedOrder = ['stored', 'As stored in the project'] as const;

/** Sets by what order and how far tasks are delayed when resources are levelled, and levels them. */
export function MspLevelingDialog() {
  const [opened] = useState(() => levelingFormOf(projectStore.getState().schedule!));
  // Holds just the fields that were touched. If only the order is changed to priority, the slack
  // option is not among the changes and is not handed on.
  const [changes, setChanges] = useState<Partial<LevelingForm>>({});
  const [isLeveling, setLeveling] = useState(false);
  const { choice, check } = formFields({ ...opened, ...changes }, (fields) => setChanges({ ...changes, ...fields }));
  const save = () => {
    const isTaken = commitSchedule((schedule) => withLevelingForm(schedule, changes), 'Leveling options');
    // A commit that is not taken leaves the dialog open with the changes still in it.
    if (isTaken) closeMspDialog();
  };
  const level = async () => {
    // Disables Level All until the command has ended, so that a second run cannot be started from
    // the button meanwhile.
    setLeveling(true);
    const isDone = await levelByForm(changes);
    setLeveling(false);
    // The user may have closed this dialog or opened another one during the wait. Without the
    // check, that other one would be closed.
    if (isDone && mspUiStore.getState().dialog === 'levelOptions') closeMspDialog();
  };
  // The stored order is offered according to the form as opened, not as changed, so it can still
  // be chosen again after another order was tried.
  return (
    <MspDialogFrame
      title="Resource Leveling"
      width={520}
      onOk={save}
      extra={
        <button type="button" className="tb framed" disabled={isLeveling} onClick={level}>
          Level All
        </button>
      }
    >
      <FieldGroup label="Leveling calculations">
        {/* Earlier delays would hold tasks where they are, and the next calculation would drop them. */}
        <CheckBox label="Clear leveling values before leveling" checked disabled onChange={() => {}} />
      </FieldGroup>
      <FieldGroup label="Resolving overallocations">
        {choice('Leveling order:', 'order', opened.order === 'stored' ? [...orders, storedOrder] : orders, {
          wide: true,
        })}
        {check('Level only within available slack', 'isWithinSlack')}
      </FieldGroup>
    </MspDialogFrame>
  );
}
