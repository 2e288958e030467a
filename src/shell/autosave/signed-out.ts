import { loadAppConfig } from '../../state/app-config';
import { isServerPlace, serverPlace } from '../../storage/server-backend';
import { hasUnsavedWork, type StorageTies } from '../../storage/session-record';

/** The place of the server that the browser is signed in to, whichever window that was done in. */
export function signedInPlace(): string | null {
  const { serverUrl, token } = loadAppConfig();
  return token ? serverPlace(serverUrl) : null;
}

/**
 * Whether the browser may keep a project. Of what came from a server, the next person at this computer is to find nothing
 * after a sign-out. Unsaved work stays: it is nowhere else.
 */
export function mayBeKept(ties: StorageTies): boolean {
  if (hasUnsavedWork(ties)) return true;
  // Earlier builds named no places.
  const places = ties.places ?? ties.copies?.slice(0, 1).map(({ place }) => place) ?? [];
  return places.every((place) => !isServerPlace(place) || place === signedInPlace());
}
