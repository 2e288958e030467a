import { messageOf } from '../src/basics/errors';
import type { DesktopBridge } from '../src/platform/desktop';
import { browserBackend } from '../src/storage/browser-backend';
import { desktopMail } from './desktop-mail';
import { desktopP6 } from './desktop-p6';

/** The bridge of a desktop host that keeps its data in a browser database of its own, and signs anybody in. */
export function desktopHost(databaseName = 'vantrel-desktop-stand-in'): DesktopBridge {
  const database = browserBackend(databaseName);
  const operations = new Map<string, unknown>(
    Object.entries({ ...database, ...desktopMail(databaseName, database), ...desktopP6() }),
  );
  return {
    invoke: async (name, ...values) => {
      try {
        const operation = operations.get(name);
        if (typeof operation !== 'function') throw new Error(`The host knows no operation ${name}.`);
        // Only copies of plain values cross a real bridge, and of a failure only its message.
        return structuredClone(await operation(...structuredClone(values)));
      } catch (error) {
        throw new Error(`Error invoking remote method '${name}': Error: ${messageOf(error)}`);
      }
    },
    oauth: async (_command, { provider }) => ({ access_token: `${provider}-stand-in`, expires_in: 3600 }),
    info: async () => ({ dbFile: `Vantrel 4D/${databaseName}.db` }),
  };
}
