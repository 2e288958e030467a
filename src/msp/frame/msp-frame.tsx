import type { ReactNode } from 'react';
import { hasProject } from '../../commands/command';
import { EmptyStartPage } from '../../panes/empty-start-page';
import { LayoutSwitch } from '../../panes/layout-switch';
import { ThemeToggle } from '../../panes/theme-toggle';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { ErrorBoundary } from '../../ui/error-boundary';
import { ContextMenuHost } from '../../ui/menus/context-menu';
import { MspDialogHost } from '../dialogs/dialog-host';
import './frame.css';
import { mspView } from './views';

/** The Microsoft Project layout of the main window. */
export function MspFrame({ offer, banners }: { offer: ReactNode; banners: ReactNode }) {
  return (
    <div className="msp-app">
      <header className="msp-titlebar">
        <LayoutSwitch />
        <ThemeToggle />
      </header>
      {offer}
      {banners}
      <main className="msp-panes">
        <MainView />
      </main>
      <MspDialogHost />
      <ContextMenuHost />
    </div>
  );
}

function MainView() {
  const id = mspUiStore.useValue(({ view }) => view);
  const isOpen = projectStore.useValue(hasProject);
  const { title, content } = mspView(id);
  return (
    <section className="msp-pane" aria-label={title}>
      <ErrorBoundary key={id}>{isOpen ? content : <EmptyStartPage />}</ErrorBoundary>
    </section>
  );
}
