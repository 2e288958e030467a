import { useId, useState } from 'react';
import { type Time, utcDayStart, wallClockNow } from '../../../basics/time';
import type { PlanScope } from '../../../commands/tasks/project/baseline-plans';
import { updateProjectTo } from '../../../commands/tasks/project/update-project';
import { finishBy } from '../../../core/schedule/day-edges';
import { closeMspDialog } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { Radio, RadioGroup } from '../../../ui/controls/choices';
import { DateInput } from '../../../ui/controls/fields';
import { MspDialogFrame } from '../msp-dialog-frame';
import { ScopeChoice } from './scope-choice';

/** Records that work went as planned up to a date. */
export function MspUpdateProjectDialog() {
  const [day, setDay] = useState<Time | null>(() =>
    utcDayStart(projectStore.getState().schedule?.dataDate ?? wallClockNow()),
  );
  const [progress, setProgress] = useState<'partial' | 'whole'>('partial');
  const [scope, setScope] = useState<PlanScope>('project');
  const kind = useId();
  const save = () => {
    const { schedule } = projectStore.getState();
    if (day === null || !schedule) return;
    if (updateProjectTo(finishBy(schedule, day), scope, progress === 'whole')) closeMspDialog();
  };
  return (
    <MspDialogFrame title="Update Project" width={480} onOk={save}>
      <div className="inline">
        <Radio group={kind} label="Update work as complete through:" checked onChoose={() => {}} />
        <DateInput title="Complete through" value={day} onChange={setDay} />
      </div>
      <div className="indented">
        <RadioGroup label="Progress" isBare value={progress} options={progressChoices} onChange={setProgress} />
      </div>
      <ScopeChoice value={scope} onChange={setScope} />
    </MspDialogFrame>
  );
}

const progressChoices = [
  ['partial', 'Set 0% – 100% complete'],
  ['whole', 'Set 0% or 100% complete only'],
] as const;
