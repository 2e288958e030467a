import { configStore } from '../../state/config-store';
import { inTurnAt } from '../files/pending-saves';

/** Goes back to the local place at once. The one that is left is told to end the session, and nobody waits for that. */
export function signOut(): void {
  const { backend, signOut: leave } = configStore.getState();
  leave();
  // What is still on its way there needs the session.
  void inTurnAt(backend, async () => void backend.signOut?.().catch(() => {}));
}
