import { LoaderCircle } from 'lucide-react';
import { projectStore } from '../state/project-store';
import { classNames } from '../ui/class-names';
import './status-message.css';

/** What the status bar of a layout says: what has been done, or what is going on. */
export function StatusMessage() {
  const status = projectStore.useValue((state) => state.status);
  const busy = projectStore.useValue((state) => state.busy);
  return (
    <div className={classNames('cl-msg', busy && 'busy')} role="status" title={status}>
      {busy && <LoaderCircle className="turning" size={13} aria-hidden />}
      <span>{status}</span>
    </div>
  );
}
