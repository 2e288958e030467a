/*
 * Shows a short name for the place where projects are stored, with its full label as tooltip. The
 * version follows only while there is a stored copy.
 */
import type { AppConfig } from '../state/app-config';
import { configStore } from '../state/config-store';
import { useStoredCopy } from '../state/stored-copy';
import type { StorageBackend } from '../storage/backend';

/** Says in short where projects are kept, and which stored version is open. */
export function StorageText() {
  const name = configStore.useValue(({ backend, config }) => shortName(backend, config));
  const label = configStore.useValue(({ backend }) => backend.label);
  const copy = useStoredCopy();
  return (
    <span className="storage-text muted" title={`Projects are stored in: ${label}`}>
      {name}
      {copy && ` · v${copy.version}`}
    </span>
  );
}

/**
 * The order matters: server and desktop are told by their kind, and only then does the lack of
 * `multiUser` mean the browser. What remains is told apart by the configuration.
 */
function shortName({ kind, caps }: StorageBackend, { storage }: AppConfig): string {
  if (kind === 'server') return 'Server';
  if (kind === 'desktop') return 'Local database';
  if (!caps.multiUser) return 'This browser';
  return storage === 'gdrive' ? 'Google Drive' : 'OneDrive';
}
