import type { ReactNode } from 'react';
import { isLossConfirmed } from '../../../commands/questions';
import { projectStore } from '../../../state/project-store';
import { RemovalButton } from '../../../ui/controls/removal-button';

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
    const isGone = projectStore.getState().selectedElements.size === 0;
    if (isGone) setStatus(`The model has none of the elements of ${name}.`);
  };
  const remove = async () => {
    if (await isLossConfirmed(`Delete "${name}"?`)) onDelete();
  };
  return (
    <li className="tool-entry">
      <div>
        <b>{name}</b> {children}
      </div>
      <div className="tool-links">
        <button type="button" className="link" onClick={select}>
          select
        </button>
        {links}
        <RemovalButton isLink title="delete" onRemove={remove} />
      </div>
    </li>
  );
}
