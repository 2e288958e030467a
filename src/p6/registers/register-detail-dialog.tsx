import { useState } from 'react';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { p6UiStore } from '../../state/p6-ui-store';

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

export function RegisterDetailDialog() {
  const [target] = useState(registerDetailTarget);
  return <P6DialogFrame title={`Issue – ${target?.id}`}>To be built.</P6DialogFrame>;
}
