/*
 * Shows the stored projects of a portfolio as a table, a Gantt chart or bars, as the layout in use
 * says. The layout drives it all: its portfolio decides which projects are read, its group how
 * they are put into bands, and its view and metric what is drawn. The tools change fields of that
 * layout at once, but it is stored only through Save As. Figures may arrive bit by bit, so the
 * status and the empty text distinguish loading, failed and none.
 */
import { ChartColumn, Save, Trash2 } from 'lucide-react';
import { useMemo } from 'react';
import { counted } from '../../basics/texts';
import { runCommand } from '../../commands/command';
import { openReports } from '../../commands/reports';
import { sayUnlessKept } from '../../commands/say-unless-kept';
import { summarizeProject } from '../../core/company/tracking/summarize-project';
import {
  groupByCode,
  groupedCodeType,
  groupTrackingRows,
  type TrackingGroup,
} from '../../core/company/tracking/tracking-bands';
import type { TrackingLayout, TrackingView } from '../../core/company/tracking/tracking-layouts';
import { trackingMetrics } from '../../core/company/tracking/tracking-metrics';
import { WindowPane } from '../../panes/window-pane';
import { usePortfolios } from '../../state/company-settings';
import { prefsStore } from '../../state/prefs-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Field } from '../../ui/controls/fields';
import { ToolButton } from '../../ui/controls/tool-button';
import { askBeforeLoss, askForText } from '../../ui/dialogs/questions';
import { keepingFocus } from '../../ui/focus';
import { PortfolioSelect } from '../stored-projects/portfolio-select';
import { portfolioFigures, usePortfolioFigures } from '../stored-projects/use-portfolio-figures';
import { TrackingBarChart } from './tracking-bar-chart';
import { TrackingGantt } from './tracking-gantt';
import { TrackingTable } from './tracking-table';
import './tracking.css';
import { useTrackingLayouts } from './use-tracking-layouts';

/**
 * Made once, outside the component, so the hook gets the same function at each render. Both parts
 * come from one pass over a schedule; a project without codes gets an empty object, which lets
 * Object.keys below do without a check.
 */
const figures = portfolioFigures((schedule, id) => ({
  row: summarizeProject(schedule, id),
  codes: schedule.projectCodes ?? {},
}));

type TrackedProjects = ReturnType<typeof usePortfolioFigures<ReturnType<typeof figures>['figures']>>;

/** The figures of all projects side by side. */
export function TrackingWindow() {
  const layouts = useTrackingLayouts();
  const { layout, change } = layouts;
  const tracked = usePortfolioFigures(figures, layout.portfolio);
  const { projects } = tracked;
  // Types that several projects share are listed once. The list grows as more projects arrive.
  const codeTypes = useMemo(
    () => [...new Set(projects.flatMap((project) => Object.keys(project.figures.codes)))],
    [projects],
  );

  const askForName = async () => {
    // Suggests the present name. A cancelled question or a name of blanks alone saves nothing.
    const name = (await askForText('Save tracking layout as', layout.name))?.trim();
    // saveAs takes the new name into use right away; its result, whether the browser kept the
    // layout, goes to sayUnlessKept.
    if (name) sayUnlessKept(layouts.saveAs(name), `layout ${name}`);
  };
  const remove = async () => {
    // Removal puts a built-in layout into use, which can take away the Delete button that was just
    // pressed; hence the care for the focus.
    if (await askBeforeLoss(`Delete the tracking layout "${layout.name}"?`)) keepingFocus(layouts.remove);
  };
  const tools = (
    <>
      <Field label="Layout" className="inline">
        <Select value={layout.name} options={layouts.names.map((name) => [name, name])} onChange={layouts.choose} />
      </Field>
      <ToolButton icon={Save} label="Save As…" onClick={() => void askForName()} />
      {layouts.isSaved && <ToolButton icon={Trash2} label="Delete" onClick={() => void remove()} />}
      <span className="separator" />
      <Select title="View" value={layout.view} options={views} onChange={(view) => change({ view })} />
      <Select
        title="Group by"
        value={layout.group}
        options={groupChoices(codeTypes, layout.group)}
        onChange={(group) => change({ group })}
      />
      {layout.view === 'bars' && (
        <Select title="Figure" value={layout.metric} options={metrics} onChange={(metric) => change({ metric })} />
      )}
      <PortfolioSelect value={layout.portfolio} onChange={(portfolio) => change({ portfolio })} all="All projects" />
      <div className="tracking-end">
        <Status tracked={tracked} portfolioId={layout.portfolio} />
        <ToolButton icon={ChartColumn} label="Dashboards…" onClick={() => void runCommand(openReports)} />
      </div>
    </>
  );
  return (
    <WindowPane tools={tools}>
      <Projects tracked={tracked} layout={layout} />
    </WindowPane>
  );
}

const views: readonly Choice<TrackingView>[] = [
  ['table', 'Project Table'],
  ['gantt', 'Project Gantt'],
  ['bars', 'Project Bar Chart'],
];

/**
 * Pairs of value and label, as Select expects them; made once because the metrics do not change.
 */
const metrics = trackingMetrics.map(({ key, label }) => [key, label] as const);

/** The code types of the projects by character code; that of the layout is there before its projects are. */
function groupChoices(codeTypes: readonly string[], group: TrackingGroup): readonly Choice<TrackingGroup>[] {
  // While no project has arrived, a layout grouped by a code type "Region" still gets three
  // choices: none, EPS and Region. Without it the select would hold a value that is not among its
  // options. Once the projects bring the same type, the set keeps it single.
  const types = new Set(codeTypes);
  const current = groupedCodeType(group);
  if (current !== undefined) types.add(current);
  return [
    ['none', 'No grouping'],
    ['eps', 'Group by EPS'],
    ...[...types].sort().map((type) => [groupByCode(type), `Group by ${type}`] as const),
  ];
}

function Status({ tracked, portfolioId }: { tracked: TrackedProjects; portfolioId: string }) {
  const { projects, isComplete, remark } = tracked;
  // Finds nothing when no portfolio has this id, and the text is then just the count.
  const portfolio = usePortfolios().find(({ id }) => id === portfolioId);
  const found = `${counted(projects.length, 'project')}${portfolio ? ` in ${portfolio.name}` : ''}`;
  // As soon as one project is there, its count replaces the loading text, so the number can still
  // rise until the reading is complete.
  return (
    <span className="muted" role="status">
      {isComplete || projects.length > 0 ? found : 'Loading projects…'}
      {remark}
    </span>
  );
}

function Projects({ tracked, layout }: { tracked: TrackedProjects; layout: TrackingLayout }) {
  const { projects, isComplete, remark } = tracked;
  const { view, group, metric } = layout;
  // Amounts and dates follow the preferences, which can be changed over this window.
  prefsStore.useValue((prefs) => prefs);
  // Only new projects or another grouping build new bands. Switching the view or the metric keeps
  // the same array, on which the memos in the views depend.
  const bands = useMemo(() => {
    // The codes are kept apart from the rows and looked up by project id when the grouping needs
    // them. The mark for projects outside the sums is known to the portfolio, not to the summary,
    // so it is added to the row here.
    const codes = new Map(projects.map(({ id, figures }) => [id, figures.codes]));
    return groupTrackingRows(
      projects.map(({ figures, isOutsideSums }) => ({ ...figures.row, isOutsideSums })),
      group,
      (id) => codes.get(id),
    );
  }, [projects, group]);
  // A remark counts as failure only here, where there is nothing to show; with some projects
  // present they are drawn and the status carries the remark.
  if (projects.length === 0) return <p className="muted">{emptyText(isComplete, remark !== '')}</p>;
  // Without grouping the views leave out headings and the group column, though the projects still
  // come in bands.
  const shown = { bands, isGrouped: group !== 'none' };
  if (view === 'gantt') return <TrackingGantt {...shown} />;
  if (view === 'bars') return <TrackingBarChart {...shown} metric={metric} />;
  return <TrackingTable {...shown} />;
}

function emptyText(isComplete: boolean, hasFailed: boolean): string {
  // Comes first: while reading goes on, an empty list proves neither a failure nor that there are
  // no projects.
  if (!isComplete) return 'Loading…';
  if (hasFailed) return 'The projects could not be read.';
  return noneYet('projects to track', 'Save projects to the database (File › Commit Changes) or create a portfolio.');
}
