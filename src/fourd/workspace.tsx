import { ActivityEditor } from '../panes/activity/activity-editor';
import { type LeftTab, projectStore } from '../state/project-store';
import { useTerms } from '../state/terms';
import { ErrorBoundary } from '../ui/error-boundary';
import { GanttChart } from './gantt/gantt-chart';
import { CheckTab } from './side/check-tab';
import { StartPage } from './start-page';
import './workspace.css';

/** All of the 4D layout between its header and the status line. */
export function Workspace() {
  const isOpen = projectStore.useValue((state) => state.schedule !== null);
  return <main className="workspace">{isOpen ? <ProjectPanes /> : <StartPage />}</main>;
}

function ProjectPanes() {
  const terms = useTerms();
  const tab = projectStore.useValue((state) => state.leftTab);
  const tabs: [LeftTab, string][] = [
    ['gantt', 'Gantt'],
    ['activity', terms.activity],
  ];
  return (
    <>
      <section className="left">
        <div className="tabs left-tabs">
          {tabs.map(([id, label]) => (
            <button
              key={id}
              type="button"
              className={id === tab ? 'active' : undefined}
              aria-pressed={id === tab}
              onClick={() => projectStore.getState().setLeftTab(id)}
            >
              {label}
            </button>
          ))}
        </div>
        <div className="left-body">
          <ErrorBoundary key={tab}>{tab === 'activity' ? <ActivityEditor /> : <GanttChart />}</ErrorBoundary>
        </div>
      </section>
      <aside className="right">
        <h2>Check</h2>
        <div className="side-body">
          <CheckTab />
        </div>
      </aside>
    </>
  );
}
