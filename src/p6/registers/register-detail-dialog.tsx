import { useState } from 'react';
import { p6UiStore } from '../../state/p6-ui-store';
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
  if (!target || !row) return null;
  return target.kind === 'risks' ? <ResponsePlan risk={row} /> : <IssueHistory issue={row} />;
}
