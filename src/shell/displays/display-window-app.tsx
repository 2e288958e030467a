/*
 * Makes up a whole display window: title bar, one view, status bar and the hosts for dialogs,
 * menus and questions. It joins the display sync as a guest, and its parts read the project from
 * this window's own projectStore, so they fill in once a project is there. The chosen view is
 * local state; the address is changed along with it.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { formatDay } from '../../basics/dates';
import { focusedActivity } from '../../commands/activities/selection';
import { hasProject } from '../../commands/command';
import { schedule } from '../../commands/run-schedule';
import { displayWindowLayout } from '../../core/layouts/standard-layouts';
import { projectTitle } from '../../core/schedule/project-title';
import { P6DialogHost } from '../../p6/dialog-host';
import '../../p6/frame/frame.css';
import { useP6Look } from '../../p6/frame/use-p6-look';
import { chooseLayout } from '../../p6/layouts/choose-layout';
import { Brand } from '../../panes/brand';
import { CommandButton } from '../../panes/command-button';
import { GuardedPart } from '../../panes/guarded-part';
import { StatusMessage } from '../../panes/status-message';
import { changeDisplayRoute } from '../../platform/address';
import { displayViewLabel, displayViews } from '../../state/display-views';
import { projectStore } from '../../state/project-store';
import { Select } from '../../ui/controls/choices';
import { Questions } from '../../ui/dialogs/questions';
import { ContextMenuHost } from '../../ui/menus/context-menu';
import { useAppearance } from '../appearance';
import { DisplayView, tableViews } from './display-view';
import './display-window.css';
import { installDisplayKeys } from './keys';
import { startDisplaySync } from './sync/display-sync';

interface DisplayWindowProps {
  /** The view that it shows at first. */
  view: string;
  /**
   * Names this window in the display sync. A new id ends the sync and starts another.
   */
  id: string;
}

/** A window that shows one view of the main window's project. */
export function DisplayWindowApp({ view: firstView, id }: DisplayWindowProps) {
  const [view, setView] = useState(firstView);
  useAppearance();
  useP6Look();
  useWindowTitle(view);
  // Passed as the effect itself, so whatever it returns is what React runs to clean up.
  useEffect(installDisplayKeys, []);
  // Depends on the first view and not on the present one, so choosing another view leaves the sync
  // running. If no sync could be started, there is nothing to stop.
  useEffect(() => {
    // Cleared ahead of the start, so that no message that comes with the sync is wiped.
    projectStore.getState().setStatus('');
    return startDisplaySync({ host: false, id, view: firstView })?.stop;
  }, [id, firstView]);
  // A table view needs its layout first. If chooseLayout comes back with false, neither the
  // address nor the state changes, and the title bar goes on showing the old view.
  const choose = async (next: string) => {
    if (tableViews.includes(next) && !(await chooseLayout(displayWindowLayout(next)))) return;
    // The address tells what the window shows, when it is loaded again and when a setup is saved.
    changeDisplayRoute({ view: next });
    setView(next);
  };
  // The key on GuardedPart makes React build the part anew for each view. Without it, going from
  // 'table' to 'gantt' would keep the same ActivityTable with its state, as both draw that
  // component.
  return (
    <div className="classic p6-app display-win">
      <TitleBar view={view} onChoose={(next) => void choose(next)} />
      <main className="display-body">
        <GuardedPart key={view}>
          <Body view={view} />
        </GuardedPart>
      </main>
      <StatusBar />
      <P6DialogHost />
      <ContextMenuHost />
      <Questions />
    </div>
  );
}

/**
 * The code is left out together with its dash while no project is open, which gives the label,
 * then '· Vantrel 4D'. With a code 'P1' it reads label, '– P1', '· Vantrel 4D'.
 */
function useWindowTitle(view: string): void {
  const code = projectStore.useValue((state) => state.schedule?.projectCode);
  useLayoutEffect(() => {
    document.title = `${displayViewLabel(view)}${code ? ` – ${code}` : ''} · Vantrel 4D`;
  }, [view, code]);
}

function TitleBar({ view, onChoose }: { view: string; onChoose: (view: string) => void }) {
  const isDirty = projectStore.useValue((state) => state.scheduleDirty);
  const activity = projectStore.useValue(focusedActivity);
  // Null without a project, as is the data date below, and the heading that shows both is drawn
  // only if there is a title.
  const title = projectStore.useValue(({ schedule: project }) => project && projectTitle(project));
  const dataDate = projectStore.useValue((state) => state.schedule && formatDay(state.schedule.dataDate));
  return (
    <header className="cl-titlebar">
      <Brand />
      <Select
        className="p6-lowersel"
        title="Change what this window shows"
        value={view}
        options={displayViews.map(({ id, label }) => [id, label])}
        onChange={onChoose}
      />
      {title && (
        <h1 className="display-project" title={title}>
          <span>{title}</span> · Data date {dataDate}
        </h1>
      )}
      <div className="spacer" />
      {activity && (
        <span className="display-activity" title={`${activity.code} ${activity.name}`}>
          <b>{activity.code}</b> {activity.name}
        </span>
      )}
      <CommandButton command={schedule} title="Schedule (F9)" look={isDirty ? 'primary' : 'framed'}>
        Schedule <kbd>F9</kbd>
      </CommandButton>
    </header>
  );
}

function Body({ view }: { view: string }) {
  const isOpen = projectStore.useValue(hasProject);
  // The status counts as progress only while the store is busy. Any other message would take the
  // place of the text that tells the user to open a project.
  const progress = projectStore.useValue(({ busy, status }) => (busy ? status : ''));
  if (isOpen) return <DisplayView view={view} />;
  return (
    <p className="display-waiting muted">
      {progress || 'Waiting for the main Vantrel window… Open a project there and this window fills in.'}
    </p>
  );
}

function StatusBar() {
  // The same test as in Body, so the words here change together with what the window shows.
  const isOpen = projectStore.useValue(hasProject);
  return (
    <footer className="cl-statusbar p6-status">
      <span>Display window · {isOpen ? 'synced with' : 'waiting for'} the main window</span>
      <div className="spacer" />
      <StatusMessage />
    </footer>
  );
}
