import { isDisplayWindow } from '../platform/address';
import { useShownLayout } from '../state/config-store';
import { mspUiStore } from '../state/msp-ui-store';
import { p6UiStore } from '../state/p6-ui-store';
import { EmptyList } from '../ui/controls/empty-list';
import { showLayout } from './layout-switch';

/** Says how to get resources, and leads there. A display window has no place for them. */
export function NoResources() {
  const layout = useShownLayout();
  const place = {
    p6: 'in the Resources window',
    msp: 'in the Resource Sheet',
    '4d': 'in the Resources window of the P6 layout',
  }[layout];
  const open = () => {
    if (layout === 'msp') return mspUiStore.setState({ view: 'resource-sheet' });
    // The 4D layout has no place of its own for them.
    showLayout('p6');
    p6UiStore.getState().show('resources');
  };
  return (
    <EmptyList of="resources">
      {isDisplayWindow() ? (
        'Add them in the main window'
      ) : (
        <button type="button" className="link" onClick={open}>
          Add them {place}
        </button>
      )}
      , or import a schedule that has them.
    </EmptyList>
  );
}
