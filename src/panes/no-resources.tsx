import { isDisplayWindow } from '../platform/address';
import { useShownLayout } from '../state/config-store';
import { p6UiStore } from '../state/p6-ui-store';

/** Says how to get resources. Only the P6 layout of the main window has a place for it. */
export function NoResources() {
  const hasWindow = useShownLayout() === 'p6' && !isDisplayWindow();
  if (!hasWindow) {
    return (
      <p className="muted">
        No resources yet. Add them in the Resources window of the P6 layout, or import a schedule that has them.
      </p>
    );
  }
  return (
    <p className="muted">
      No resources yet.{' '}
      <button type="button" className="link" onClick={() => p6UiStore.getState().show('resources')}>
        Add them in the Resources window
      </button>
      , or import a schedule that has them.
    </p>
  );
}
