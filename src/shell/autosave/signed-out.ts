import { loadAppConfig } from '../../state/app-config';
import { isServerPlace, serverPlace } from '../../storage/server-backend';
import { hasUnsavedWork, type StorageTies } from '../../storage/session-record';

/**
 * Whether the browser may keep a project. Of what came from a server, the next person at this computer is to find nothing
 * after a sign-out, whichever window that was made in. Unsaved work stays: it is nowhere else.
 */
export function mayBeKept(ties: StorageTies): boolean {
  const { copies = [], places = copies.slice(0, 1).map(({ place }) => place) } = ties;
  const { serverUrl, token } = loadAppConfig();
  const signedInAt = token && serverPlace(serverUrl);
  return hasUnsavedWork(ties) || places.every((place) => place === signedInAt || !isServerPlace(place));
}
