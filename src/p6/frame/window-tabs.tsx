/*
 * Draws the strip of window tabs from the open ids and the current id in p6UiStore, with titles
 * looked up through p6Window. Clicks keep no state here: they call show or closeTab, and the
 * changed store brings the new strip.
 */
import { p6UiStore } from '../../state/p6-ui-store';
import { classNames } from '../../ui/class-names';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { p6Window } from './windows';

/** One tab for each open window; all but a last one can be closed. */
export function WindowTabs() {
  const tabs = p6UiStore.useValue((state) => state.tabs);
  const current = p6UiStore.useValue((state) => state.window);
  // Actions are taken without subscribing, since only tabs and window decide what is drawn.
  const { show, closeTab } = p6UiStore.getState();
  return (
    <div {...useToolbarKeys<HTMLDivElement>('horizontal')} className="p6-wintabs" role="toolbar" aria-label="Windows">
      {tabs.map((id) => (
        <div key={id} className={classNames(id === current && 'active')}>
          <button type="button" className="p6-wintab" aria-current={id === current} onClick={() => show(id)}>
            {p6Window(id).title}
          </button>
          {tabs.length > 1 && (
            <button
              type="button"
              className="p6-tabx"
              aria-label={`Close ${p6Window(id).title}`}
              onClick={() => closeTab(id)}
            >
              ×
            </button>
          )}
        </div>
      ))}
    </div>
  );
}
