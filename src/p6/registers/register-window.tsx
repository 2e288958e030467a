import { registerKinds } from '../../core/schedule/registers';
import type { RegisterKind } from '../../core/schedule/schedule';
import { WindowPane } from '../frame/window-pane';

/** One of the lists that a project keeps beside its activities. */
export function RegisterWindow({ kind }: { kind: RegisterKind }) {
  return <WindowPane tools={registerKinds[kind].title}>To be built.</WindowPane>;
}
