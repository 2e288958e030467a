import { type ReactNode, useLayoutEffect } from 'react';
import { hasProject } from '../../commands/command';
import { projectTitle } from '../../core/schedule/project-title';
import { Brand } from '../../panes/brand';
import { DisplaysButton } from '../../panes/displays-button';
import { EmptyStartPage } from '../../panes/empty-start-page';
import { GuardedPart } from '../../panes/guarded-part';
import { LayoutSwitch } from '../../panes/layout-switch';
import { ThemeToggle } from '../../panes/theme-toggle';
import { TrainingButton } from '../../panes/training-button';
import { closeP6Dialog, p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { ContextMenuHost } from '../../ui/menus/context-menu';
import { MenuBar } from '../../ui/menus/menu';
import { P6DialogHost } from '../dialog-host';
import { useP6KeyBindings } from '../keys';
import './frame.css';
import { p6Menus } from './menus';
import { CommandsBar, DirectoryBar } from './rails';
import { StatusBar } from './status-bar';
import { Toolbar } from './toolbar';
import { useP6Look } from './use-p6-look';
import { WindowTabs } from './window-tabs';
import { p6Window, showStartupWindow } from './windows';

/** The P6 layout of the main window. The offer of the last session stands above the body, the banners within it. */
export function P6Frame({ offer, banners }: { offer: ReactNode; banners: ReactNode }) {
  useP6Look();
  useP6KeyBindings();
  useLayoutEffect(showStartupWindow, []);
  // A dialog that was open when the layout was left, or that made it fail, must not come back with it.
  useLayoutEffect(() => closeP6Dialog, []);
  return (
    <div className="classic p6-app">
      <TitleBar />
      <MenuBar menus={p6Menus} className="cl-menubar" />
      <Toolbar />
      {offer}
      <div className="p6-body">
        <DirectoryBar />
        <main className="p6-window">
          {/* Banners take the free room beside the tabs: what appears after an edit must not move the table. */}
          <div className="p6-tabrow">
            <WindowTabs />
            {banners}
          </div>
          <CurrentWindow />
        </main>
        <CommandsBar />
      </div>
      <StatusBar />
      <P6DialogHost />
      <ContextMenuHost />
    </div>
  );
}

function TitleBar() {
  const window = p6UiStore.useValue((state) => p6Window(state.window).title);
  const project = projectStore.useValue(({ schedule }) => schedule && projectTitle(schedule));
  const title = project ? `${window} : ${project}` : window;
  return (
    <header className="cl-titlebar">
      <Brand />
      <h1 className="cl-title" title={title}>
        {title}
      </h1>
      <div className="spacer" />
      <LayoutSwitch />
      <DisplaysButton />
      <TrainingButton className="tb cl-train" />
      <ThemeToggle />
    </header>
  );
}

function CurrentWindow() {
  const id = p6UiStore.useValue((state) => state.window);
  const isOpen = projectStore.useValue(hasProject);
  const { content, needsNoProject } = p6Window(id);
  return <GuardedPart key={id}>{isOpen || needsNoProject ? content() : <EmptyStartPage />}</GuardedPart>;
}
