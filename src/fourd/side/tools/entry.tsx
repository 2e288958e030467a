import type { ReactNode } from 'react';
import { projectStore } from '../../../state/project-store';

interface EntryProps {
  of: { name: string; elementIds: readonly string[] };
  onDelete: () => void;
  /** More that can be done with it. */
  links?: ReactNode;
  children: ReactNode;
}

/** A kept group or path: its name, what there is to say of it, and what can be done with it. */
export function Entry({ of: { name, elementIds }, onDelete, links, children }: EntryProps) {
  const select = () => {
    const { selectElements, setStatus } = projectStore.getState();
    selectElements(new Set(elementIds));
    if (projectStore.getState().selectedElements.size === 0)
      setStatus(`The model has none of the elements of ${name}.`);
  };
  return (
    <li>
      <div>
        <b>{name}</b> {children}
      </div>
      <div className="tool-links">
        <button type="button" className="link" onClick={select}>
          select
        </button>
        {links}
        <button type="button" className="link" onClick={onDelete}>
          delete
        </button>
      </div>
    </li>
  );
}
