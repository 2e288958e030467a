/*
 * Draws the row above the ribbon, where a tab is chosen, the File page is opened and tasks are
 * searched. Tab buttons only write the tab's id to frameStore, from which the ribbon takes what it
 * shows. The find box keeps no text itself: what is typed goes into the Gantt filter in
 * projectStore and comes back from there.
 */
import type { KeyboardEvent, ReactNode } from 'react';
import { runCommand } from '../../commands/command';
import { help } from '../../commands/help';
import { showNextFound } from '../../commands/tasks/find-task';
import { mspUiStore } from '../../state/msp-ui-store';
import { hasTasksInSight, showsSheet } from '../../state/msp-views';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { SearchInput } from '../../ui/controls/search-input';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { formatRibbonTab, type RibbonTab, ribbonTabs } from '../ribbon/ribbon-tabs';
import { focusSheet } from './focus-sheet';
import { frameStore } from './frame-store';
import { ScrolledStrip } from './scrolled-strip';

/** The tabs of the ribbon, the way to the File page, and the find box. Banners take the free room between them. */
export function TabRow({ banners }: { banners: ReactNode }) {
  // Decides whether the Format tab is offered. The useToolbarKeys call in the markup below is a
  // hook too, so it must not be moved behind a condition.
  const isOnSheet = mspUiStore.useValue(showsSheet);
  return (
    <div className="msp-tabrow">
      <ScrolledStrip>
        {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role comes with the keys */}
        <div
          className="msp-tabs"
          aria-label="Ribbon tabs"
          {...useToolbarKeys<HTMLDivElement>('horizontal', focusSheet)}
        >
          <button type="button" className="msp-file" onClick={() => frameStore.setState({ isBackstageOpen: true })}>
            File
          </button>
          {ribbonTabs.map((tab) => (
            <TabButton key={tab.id} tab={tab} />
          ))}
          <button type="button" onClick={() => void runCommand(help)}>
            Help
          </button>
          {isOnSheet && <TabButton tab={formatRibbonTab} />}
        </div>
      </ScrolledStrip>
      {banners}
      <FindBox />
    </div>
  );
}

function TabButton({ tab: { id, label } }: { tab: RibbonTab }) {
  // Compares inside the selector, so each button takes from the store only whether it is the
  // current one.
  const isCurrent = frameStore.useValue(({ tab }) => tab === id);
  return (
    <button
      type="button"
      className={classNames(isCurrent && 'active')}
      aria-pressed={isCurrent}
      onClick={() => frameStore.setState({ tab: id })}
    >
      {label}
    </button>
  );
}

/** The task sheet shows only what has the text; in other views, Enter leads from one such task to the next. */
function FindBox() {
  // Text set elsewhere, as when a command clears the filter, shows up in the box as well.
  const text = projectStore.useValue(({ ganttFilter }) => ganttFilter.text);
  const hasTasks = mspUiStore.useValue(hasTasksInSight);
  const onKeyDown = (event: KeyboardEvent) => {
    // Other keys go on to the input untouched. While an input method is composing, Enter confirms
    // its text and must not move the focus.
    if (!['ArrowDown', 'Enter', 'Escape'].includes(event.key) || event.nativeEvent.isComposing) return;
    event.preventDefault();
    // The view is read at the key press. On the sheet all three keys hand the focus back;
    // elsewhere Enter calls showNextFound instead, while Escape and the down arrow still leave the
    // box.
    if (event.key === 'Enter' && !showsSheet(mspUiStore.getState())) showNextFound();
    else focusSheet();
  };
  return (
    <SearchInput
      className="msp-find"
      placeholder="Tell me what you want to do"
      aria-label="Find tasks"
      disabled={!hasTasks}
      value={text}
      onChange={(typed) => projectStore.getState().setGanttFilter({ text: typed })}
      onKeyDown={onKeyDown}
    />
  );
}
