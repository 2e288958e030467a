/*
 * Holds the view settings of the diagram on the screen and turns them, with the schedule, into a
 * layout and then a plan of rows. The tools and the pane both send partial changes of the view
 * back here, which starts the same path again. Printing gets the same diagram and view but plans
 * its own pages.
 */
import { useMemo, useState } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import { usePrintedPages } from '../../panes/printing/printed-drawing';
import { projectStore } from '../../state/project-store';
import { useInPlaceOfTable, useMatchingActivities } from '../../state/table-rows';
import { noneYet } from '../../ui/controls/empty-list';
import { noActivities, noMatch } from '../table/empty-notes';
import { DiagramPane } from './diagram-pane';
import { planDiagram } from './diagram-plan';
import { DiagramTools } from './diagram-tools';
import { printedDiagram } from './printed-diagram';
import { type DiagramView, useDiagram } from './use-diagram';
import './logic-diagram.css';

const firstView: DiagramView = { pxPerDay: 6, groupByWbs: true, showLinks: true, criticalOnly: false };

/** The activities of the open project as bars on a time axis, with the relationships between them. */
export function TimescaledLogicDiagram() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const opened = projectStore.useValue((state) => state.opened);
  // A new value of `opened` mounts the diagram afresh, so the view goes back to `firstView`; an
  // edit of the schedule alone keeps it.
  return schedule && <ProjectDiagram key={opened} schedule={schedule} />;
}

function ProjectDiagram({ schedule }: { schedule: Schedule }) {
  const [view, setView] = useState(firstView);
  // Merges into the latest view, so that two changes before the next drawing do not undo each
  // other.
  const change = (part: Partial<DiagramView>) => setView((before) => ({ ...before, ...part }));
  const { diagram, matching } = useDiagram(schedule, view);
  // The pane tells by the identity of the plan that bars have moved, so a drawing for other
  // reasons must not make a new one.
  const plan = useMemo(() => planDiagram(diagram, view.groupByWbs), [diagram, view.groupByWbs]);
  useInPlaceOfTable(() => [...plan.bars.keys()]);
  usePrintedPages((room) => printedDiagram({ diagram, view, schedule, matching }, room));
  return (
    <section className="p6l" aria-label="Timescaled Logic Diagram">
      <DiagramTools view={view} diagram={diagram} onChange={change} />
      {diagram.bars.length > 0 ? (
        <DiagramPane
          diagram={diagram}
          plan={plan}
          view={view}
          schedule={schedule}
          matching={matching}
          onZoom={(pxPerDay) => change({ pxPerDay })}
        />
      ) : (
        <NothingToDraw isEmpty={schedule.activities.length === 0} />
      )}
    </section>
  );
}

function NothingToDraw({ isEmpty }: { isEmpty: boolean }) {
  // Without a list of matches this is false, and the hint to schedule is shown.
  const isFilteredOut = useMatchingActivities()?.length === 0;
  const note = isFilteredOut ? noMatch : noneYet('scheduled activities', 'Schedule the project (F9).');
  return <p className="p6l-none muted">{isEmpty ? noActivities : note}</p>;
}
