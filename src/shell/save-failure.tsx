import { CircleAlert, X } from 'lucide-react';
import { dismissSaveFailure } from '../commands/files/save-to-backend';
import { overlayStore } from '../state/overlay-store';
import { IconButton } from '../ui/controls/icon-button';
import './save-failure.css';

/** Keeps a failed save in view. The status line alone may be covered, cut short or soon given to other news. */
export function SaveFailure() {
  const failure = overlayStore.useValue(({ saveFailure }) => saveFailure);
  if (!failure) return null;
  return (
    <div className="save-failure" role="alert">
      <CircleAlert size={16} aria-hidden />
      <span>{failure.text}</span>
      <IconButton icon={X} title="Dismiss" onClick={dismissSaveFailure} />
    </div>
  );
}
