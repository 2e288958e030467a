/*
 * Collects a date, a way of recording progress and a scope, and passes them to `updateProjectTo`.
 * The date offered depends on the scope until the user sets one; from then on the user's date
 * stands. The dialog closes once the command reports success.
 */
import { useId, useState } from 'react';
import { type Time, utcDayStart, wallClockNow } from '../../../basics/time';
import type { PlanScope } from '../../../commands/tasks/project/baseline-plans';
import { updateProjectTo } from '../../../commands/tasks/project/update-project';
import { shownDataDate } from '../../../core/edits/data-date';
import { membersOf } from '../../../core/schedule/own-project';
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
  // Null stands for the entire project; otherwise the default date below is sought for the
  // selected tasks alone.
  const concerned = scope === 'selected' ? membersOf(schedule, selectedTasksInRowOrder()) : null;
  // Has three states: undefined while untouched, null when the field was cleared, and a time once
  // a date is set.
  const [chosen, setDate] = useState<Time | null>();
  // Only undefined takes the default, so a cleared field stays empty instead of filling itself
  // again. The default is the data date or, if there is none, the present, cut to the start of its
  // day.
  const date = chosen === undefined ? utcDayStart(shownDataDate(schedule, concerned) ?? wallClockNow()) : chosen;
  const kind = useId();
  const save = () => {
    // With the date cleared, OK does nothing and the dialog stays open.
    if (date === null) return;
    if (updateProjectTo(date, scope, progress === 'whole')) closeMspDialog();
  };
  return (
    <MspDialogFrame title="Update Project" width={480} onOk={save}>
      <div className="inline">
        <Radio group={kind} label="Update work as complete through:" checked onChoose={() => {}} />
        <DateInput takesHour title="Complete through" value={date} onChange={setDate} />
      </div>
      <div className="indented">
        <RadioGroup label="Progress" isBare value={progress} options={progressChoices} onChange={setProgress} />
      </div>
      <ScopeChoice value={scope} onChange={setScope} />
    </MspDialogFrame>
  );
}

/**
 * `save` compares with `whole` to make the command's third argument: `whole` gives true, `partial`
 * false.
 */
const progressChoices = [
  ['partial', 'Set 0% – 100% complete'],
  ['whole', 'Set 0% or 100% complete only'],
] as const;
