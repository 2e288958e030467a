/*
 * Serves setting and clearing a baseline with one form, told apart by `clears`. The user picks a
 * kind of plan, its number and a scope; OK passes these to `setBaselinePlan` or
 * `clearBaselinePlan`, and the dialog closes if the command reports success. The choices live in
 * the component until then, so Cancel leaves the project as it was.
 */
import { useId, useMemo, useState } from 'react';
import { isConfirmed } from '../../../commands/questions';
import { clearBaselinePlan, type PlanScope, setBaselinePlan } from '../../../commands/tasks/project/baseline-plans';
import type { Schedule } from '../../../core/schedule/schedule';
import { baselineLabel, isPlanSaved, planName } from '../../../core/tasks/project/baseline-plans';
import { closeMspDialog } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { type Choice, Radio, Select } from '../../../ui/controls/choices';
import { MspDialogFrame } from '../msp-dialog-frame';
import { ScopeChoice } from './scope-choice';

export function MspSetBaselineDialog() {
  return <BaselineDialog clears={false} />;
}

export function MspClearBaselineDialog() {
  return <BaselineDialog clears />;
}

/** Chooses one of the plans that a project keeps, to hold the dates of tasks as they are or to lose them. */
function BaselineDialog({ clears }: { clears: boolean }) {
  // The assertion holds only while a project is open, so the dialog must not be mounted without
  // one.
  const schedule = projectStore.useValue((state) => state.schedule)!;
  const [isInterim, setInterim] = useState(false);
  // Baseline and interim plan keep separate numbers. Switching between the two kinds therefore
  // brings back what was chosen for each.
  const [baseline, setBaseline] = useState(0);
  const [interimPlan, setInterimPlan] = useState(1);
  const [scope, setScope] = useState<PlanScope>('project');
  // Both radio buttons need the same group name to exclude each other, and one that no other group
  // on the page uses.
  const kind = useId();
  // The labels are derived from the schedule, so both lists are made anew when it changes, but not
  // when merely another choice is made.
  const [baselines, interimPlans] = useMemo(
    () => [planChoices(schedule, 0, false), planChoices(schedule, 1, true)],
    [schedule],
  );
  // Only the number of the chosen kind counts; the other list is disabled.
  const number = isInterim ? interimPlan : baseline;
  const save = async () => {
    // Asks before a saved plan is overwritten for the entire project. Clearing, and setting for
    // selected tasks, go ahead without a question. If the answer is no, `save` returns early and
    // the dialog stays open with its choices.
    if (!clears && scope === 'project' && isPlanSaved(schedule, number, isInterim)) {
      const name = planName(number, isInterim);
      const question = `The '${name}' has already been used. Are you sure you want to overwrite the data?`;
      if (!(await isConfirmed(question))) return;
    }
    // Both commands take the same arguments, so one call serves either. A falsy result leaves the
    // dialog open.
    const change = clears ? clearBaselinePlan : setBaselinePlan;
    if (change(number, scope, isInterim)) closeMspDialog();
  };
  return (
    <MspDialogFrame title={clears ? 'Clear Baseline' : 'Set Baseline'} width={460} onOk={() => void save()}>
      <Radio
        group={kind}
        label={clears ? 'Clear baseline plan' : 'Set baseline'}
        checked={!isInterim}
        onChoose={() => setInterim(false)}
      />
      <div className="indented">
        <Select label="Baseline" value={baseline} options={baselines} disabled={isInterim} onChange={setBaseline} />
      </div>
      <Radio
        group={kind}
        label={clears ? 'Clear interim plan' : 'Set interim plan'}
        checked={isInterim}
        onChoose={() => setInterim(true)}
      />
      <div className="indented stack">
        {!clears && <span>Copy: Scheduled Start/Finish {'\u00a0'} Into:</span>}
        <Select
          label="Interim plan"
          value={interimPlan}
          options={interimPlans}
          disabled={!isInterim}
          onChange={setInterimPlan}
        />
      </div>
      <ScopeChoice value={scope} onChange={setScope} />
    </MspDialogFrame>
  );
}

/**
 * Numbers run from `first` up to 10. With `first` 0 the length is 11, giving 0 to 10; with `first`
 * 1 it is 10, giving 1 to 10.
 */
function planChoices(schedule: Schedule, first: number, isInterim: boolean): Choice<number>[] {
  return Array.from({ length: 11 - first }, (_, place) => {
    const number = first + place;
    return [number, baselineLabel(schedule, number, isInterim)];
  });
}
