import { useId, useState } from 'react';
import { latest, type Time, utcDayStart, wallClockNow } from '../../../basics/time';
import type { PlanScope } from '../../../commands/tasks/project/baseline-plans';
import { updateProjectTo } from '../../../commands/tasks/project/update-project';
import { membersOf, openProjects } from '../../../core/schedule/own-project';
import { closeMspDialog } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { selectedTasksInRowOrder } from '../../../state/task-selection';
import { Radio, RadioGroup } from '../../../ui/controls/choices';
import { DateInput } from '../../../ui/controls/fields';
import { MspDialogFrame } from '../msp-dialog-frame';
import { ScopeChoice } from './scope-choice';

/** Records that work went as planned up to a date. */
export function MspUpdateProjectDialog() {
  const schedule = projectStore.useValue((state) => state.schedule)!;
  const [progress, setProgress] = useState<'partial' | 'whole'>('partial');
  const [scope, setScope] = useState<PlanScope>('project');
  const concerned = scope === 'selected' ? membersOf(schedule, selectedTasksInRowOrder()) : null;
  const dataDate = latest(openProjects(schedule, concerned).map((project) => project.dataDate ?? null));
  const [chosen, setDay] = useState<Time | null>();
  const day = chosen === undefined ? utcDayStart(dataDate ?? wallClockNow()) : chosen;
  const kind = useId();
  const save = () => {
    if (day === null) return;
    if (updateProjectTo(day, scope, progress === 'whole')) closeMspDialog();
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
