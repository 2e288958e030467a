import { useEffect, useEffectEvent, useState } from 'react';
import type { P6Connection } from '../../../interchange/team/connections';
import type { StorageBackend } from '../../../storage/backend';
import { type Action, useActionInTurn } from '../../../ui/use-action';

interface P6Connections {
  /** Undefined until the place has answered. */
  connections: readonly P6Connection[] | undefined;
  /** Tells what has failed. */
  action: Action;
  /** Changes the list as it is stored at this moment, and resolves to whether that has worked. */
  change: (edit: (stored: readonly P6Connection[]) => P6Connection[]) => Promise<boolean>;
}

/** The connections to Primavera P6 that a place keeps. */
export function useP6Connections(backend: StorageBackend): P6Connections {
  const [connections, setConnections] = useState<readonly P6Connection[]>();
  const action = useActionInTurn();
  const load = async () => setConnections(await backend.getP6());
  const loadFirst = useEffectEvent(() => void action.run(load));
  useEffect(() => loadFirst(), []);

  const change: P6Connections['change'] = async (edit) => {
    let isChanged = false;
    await action.run(async () => {
      // The list is stored as a whole. What is shown may have failed to arrive, or be older than a colleague's change.
      await backend.setP6(edit(await backend.getP6()));
      isChanged = true;
      await load();
    });
    return isChanged;
  };
  return { connections, action, change };
}
