import { readStored, readStoredText, writeStored } from '../platform/local-storage';
import type { StorageBackend } from '../storage/backend';
import { configStore } from './config-store';
import { sendWindowEvent } from './window-events';

/** Settings of the whole organisation. They live in local storage, and follow the cloud folder while one is in use. */
export const sharedSettingKeys = [
  'vantrel.eps.v1',
  'vantrel.portfolios.v1',
  'vantrel.projectcodes.v1',
  'vantrel.epsobs.v1',
  'vantrel.activitycodes.v1',
] as const;

export type SharedSettingKey = (typeof sharedSettingKeys)[number];

/** The value as last seen. Others have written it, so its reader checks its shape. */
export function getSharedSetting(key: SharedSettingKey, fallback: unknown): unknown {
  return readStored(key, fallback);
}

/** Replaces a value whole, with all that others have added since it was read. Edits use `changeSharedSetting`. */
export function setSharedSetting(key: SharedSettingKey, value: unknown): void {
  writeStored(key, value);
  configStore
    .getState()
    .backend.setShared?.(key, value)
    .catch((error) => console.warn('Shared settings not saved to the cloud folder:', error));
}

/**
 * Makes a pure change to the team's value of this moment, so that two people's additions both survive. When the cloud
 * folder cannot be reached, it fails and changes nothing.
 */
export async function changeSharedSetting(
  key: SharedSettingKey,
  fallback: unknown,
  change: (value: unknown) => unknown,
): Promise<void> {
  const { backend } = configStore.getState();
  const local = getSharedSetting(key, fallback);
  const value = backend.changeShared
    ? await backend.changeShared(key, (stored) => change(stored ?? local))
    : change(local);
  if (!isInUse(backend)) return;
  writeStored(key, value);
  sendWindowEvent('vantrel:portfolios', undefined);
}

/** Changes that wait until those before them have reached the team, by place and key. */
const waiting = new Map<string, ((value: unknown) => unknown)[]>();

/**
 * The same for what is typed: it is seen here at once, and reaches the cloud folder together with what is typed until
 * then. When that fails, it is seen here until the folder's value arrives.
 */
export async function changeSharedSettingAtOnce(
  key: SharedSettingKey,
  fallback: unknown,
  change: (value: unknown) => unknown,
): Promise<void> {
  const { backend } = configStore.getState();
  const before = getSharedSetting(key, fallback);
  const write = (value: unknown) => {
    writeStored(key, value);
    sendWindowEvent('vantrel:portfolios', undefined);
  };
  write(change(before));
  if (!backend.changeShared) return;
  const line = `${backend.place} ${key}`;
  const earlier = waiting.get(line);
  if (earlier) {
    earlier.push(change);
    return;
  }
  const changes = [change];
  waiting.set(line, changes);
  try {
    let value: unknown;
    while (changes.length > 0) {
      const next = changes.splice(0);
      value = await backend.changeShared(key, (stored) => next.reduce((one, make) => make(one), stored ?? before));
    }
    if (isInUse(backend)) write(value);
  } finally {
    waiting.delete(line);
  }
}

/** Takes over the cloud folder's values, and gives it those that it lacks. */
export async function syncSharedSettings(backend: StorageBackend): Promise<void> {
  const { getShared, changeShared, whenSignedIn } = backend;
  if (!getShared || !changeShared) return;
  // Nobody has asked for this, so it must not bring up a sign-in window.
  await whenSignedIn?.();

  let hasPulled = false;
  try {
    for (const key of sharedSettingKeys) {
      if (!isInUse(backend)) break;
      const textBefore = readStoredText(key);
      const local = getSharedSetting(key, null);
      const isOvertaken = () => !isInUse(backend) || readStoredText(key) !== textBefore;

      let value = await getShared(key);
      if (value == null && local !== null && !isOvertaken()) {
        value = await changeShared(key, (stored) => stored ?? local).catch(() => null);
        if (value === local) continue;
      }
      if (value == null || isOvertaken()) continue;
      writeStored(key, value);
      hasPulled = true;
    }
  } catch (error) {
    // A failed read says nothing of what the team has. All keys lie in one file, so the others would fail alike.
    console.warn('Shared settings not read from the cloud folder:', error);
  }
  if (hasPulled) sendWindowEvent('vantrel:portfolios', undefined);
}

/** Syncs now and whenever the backend becomes another; the result ends that. */
export function startSharedSettingsSync(): () => void {
  void syncSharedSettings(configStore.getState().backend);
  return configStore.subscribe(({ backend }, previous) => {
    if (backend !== previous.backend) void syncSharedSettings(backend);
  });
}

function isInUse(backend: StorageBackend): boolean {
  return configStore.getState().backend === backend;
}
