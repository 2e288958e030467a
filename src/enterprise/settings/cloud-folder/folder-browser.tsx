/*
 * Shows the way to the current folder as links, its sub-folders as buttons, and below them the two
 * ways to settle on a place. It keeps no state: each click reports a whole new path or a folder to
 * the parent, which passes the next path and folders back in. While busy, every button is
 * disabled.
 */
import { Folder } from 'lucide-react';
import type { CloudFolderEntry } from '../../../storage/cloud/cloud-client';

interface FolderBrowserProps {
  /** The folders that were opened from the start; the last is the current one. */
  path: CloudFolderEntry[];
  /** Those inside it. */
  folders: CloudFolderEntry[];
  busy: boolean;
  /**
   * Gets the full path to show next, not just the folder that was clicked; an empty one leads back
   * to the start.
   */
  onOpen: (path: CloudFolderEntry[]) => void;
  onUse: (folder: CloudFolderEntry) => void;
  onCreateIn: (parent: CloudFolderEntry) => void;
}

/** Walks through the folders of a drive, to use one or to create one. */
export function FolderBrowser({ path, folders, busy, onOpen, onUse, onCreateIn }: FolderBrowserProps) {
  // Undefined at the start, where the path is empty. Both buttons below are disabled then, which
  // is what makes their "current!" sound.
  const current = path.at(-1);
  const currentName = current?.name ?? '…';
  // An entry whose id begins with "~" can be opened and offers creating a folder inside it, but
  // cannot itself be used.
  const isFolder = current !== undefined && !current.id.startsWith('~');
  // The depth is how many path entries stay. In a path of three, depth 1 goes back to the first
  // folder, 0 to the start, and 3 is where one stands.
  const link = (name: string, depth: number) => (
    <button
      type="button"
      className="link"
      title={name}
      aria-current={depth === path.length ? 'location' : undefined}
      disabled={busy}
      onClick={() => onOpen(path.slice(0, depth))}
      data-resumes
    >
      {name}
    </button>
  );
  return (
    <>
      <div className="folder-browser">
        <nav aria-label="Folder path">
          {link('Start', 0)}
          {path.map(({ id, name }, index) => (
            <span key={id}>› {link(name, index + 1)}</span>
          ))}
        </nav>
        <div key={current?.id} className="sub-folders">
          {folders.map((folder) => (
            <button
              key={folder.id}
              type="button"
              title={folder.name}
              disabled={busy}
              // The second half of a double click would open whichever folder has come to stand here.
              onClick={({ detail }) => detail < 2 && onOpen([...path, folder])}
            >
              <Folder size={15} aria-hidden />
              {folder.name}
            </button>
          ))}
          {folders.length === 0 && <p className="muted">No sub-folders.</p>}
        </div>
      </div>
      <div className="inline">
        <button
          type="button"
          className="tb primary"
          aria-label={`Use “${currentName}” as the Vantrel folder`}
          disabled={busy || !isFolder}
          onClick={() => onUse(current!)}
        >
          <span>
            Use “<span className="folder-name">{currentName}</span>” as the Vantrel folder
          </span>
        </button>
        <button type="button" className="tb framed" disabled={busy || !current} onClick={() => onCreateIn(current!)}>
          Create “Vantrel 4D” folder here and use it
        </button>
      </div>
    </>
  );
}
