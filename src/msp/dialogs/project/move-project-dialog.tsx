import { useState } from 'react';
import { sameHourOn, type Time, wallClockNow } from '../../../basics/time';
import { moveProject } from '../../../commands/tasks/project/move-project';
import { firstTaskStart } from '../../../core/schedule/span';
import { closeMspDialog } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { CheckBox } from '../../../ui/controls/choices';
import { DateInput } from '../../../ui/controls/fields';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';

/** Moves the whole project to another start. */
export function MspMoveProjectDialog() {
  const [first] = useState(() => firstTaskStart(projectStore.getState().schedule!.activities));
  const [opened] = useState(() => first ?? wallClockNow());
  const [day, setDay] = useState<Time | null>(opened);
  const [moveDeadlines, setMoveDeadlines] = useState(true);
  const save = () => {
    const start = day === opened || day === null ? null : sameHourOn(day, first ?? 0);
    if (start === null || moveProject(start, moveDeadlines)) closeMspDialog();
  };
  return (
    <MspDialogFrame title="Move Project" width={420} onOk={save}>
      <FormRow label="New project start date:" wide>
        <DateInput title="New project start date" value={day} onChange={setDay} />
      </FormRow>
      <CheckBox label="Move deadlines" checked={moveDeadlines} onChange={setMoveDeadlines} />
    </MspDialogFrame>
  );
}
