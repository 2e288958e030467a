import { isDisplayWindow } from '../platform/address';
import { useShownLayout } from '../state/config-store';
import { p6UiStore } from '../state/p6-ui-store';

/** Says how to get resources. The 4D layout has no place for it, nor has a display window. */
export function NoResources() {
  const layout = useShownLayout();
  if (layout !== 'p6' || isDisplayWindow()) {
    const place = layout === 'msp' ? 'in the Resource Sheet' : 'in the Resources window of the P6 layout';
    return <p className="muted">No resources yet. Add them {place}, or import a schedule that has them.</p>;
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
