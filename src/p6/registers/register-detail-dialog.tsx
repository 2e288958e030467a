import { useState } from 'react';
import { makeId } from '../../basics/ids';
import { commitSchedule } from '../../commands/commit-schedule';
import { addResponseStep, changeRegisterRow } from '../../core/edits/registers';
import { registerRowName } from '../../core/schedule/registers';
import type { RegisterRow } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { closeP6Dialog, p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { IssueHistory } from './issue-history';
import { ResponsePlan } from './response-plan';

interface RegisterDetailTarget {
  kind: 'issues' | 'risks';
  id: string;
}

/** The row that the dialog is to show. */
let registerDetailTarget: RegisterDetailTarget | null = null;

export function openRegisterDetail(kind: RegisterDetailTarget['kind'], id: string): void {
  registerDetailTarget = { kind, id };
  p6UiStore.getState().open('registerDetail');
}

/** The history of one issue, or what is planned against one risk. */
export function RegisterDetailDialog() {
  const [target] = useState(registerDetailTarget);
  const row = projectStore.useValue(
    ({ schedule }) => target && schedule?.registers?.[target.kind]?.find(({ id }) => id === target.id),
  );
  /** A new step whose text waits to be typed. */
  const [unnamed, setUnnamed] = useState<string | null>(null);
  if (!target || !row) return null;
  const addStep = () => {
    const id = makeId('rp');
    const change = (risk: RegisterRow) => addResponseStep(risk, id);
    if (commitSchedule((schedule) => changeRegisterRow(schedule, 'risks', row.id, change), 'Add response step'))
      setUnnamed(id);
  };
  const name = registerRowName(target.kind, row) || 'Untitled';
  const isRisk = target.kind === 'risks';
  const planButtons = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add Step" onClick={addStep} />
    </>
  );
  return (
    // A response plan has six columns to fill in.
    <P6DialogFrame
      title={`${isRisk ? 'Risk' : 'Issue'} – ${name}`}
      width={isRisk ? 980 : 760}
      help={target.kind}
      foot={isRisk && planButtons}
    >
      {isRisk ? <ResponsePlan risk={row} unnamed={unnamed} /> : <IssueHistory issue={row} />}
    </P6DialogFrame>
  );
}
