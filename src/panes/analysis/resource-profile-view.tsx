/*
 * Shows the weekly use of one or all resources as a histogram, above a table of the totals of each
 * resource. `ResourceUse` holds the two choices and passes them in one object to the chart and,
 * where wanted, to the printed pages, so that paper and screen agree. For printing, a component
 * that draws nothing registers a function, which splits the table into pages once the room on a
 * sheet is known. The same columns serve both.
 */
import { type CSSProperties, type ReactNode, useDeferredValue, useMemo } from 'react';
import { aText, oneOf } from '../../basics/shapes';
import { codeAndName } from '../../basics/texts';
import { formatNumber } from '../../core/fields/display';
import { resourceTypeLabels } from '../../core/fields/labels';
import { distinctResources } from '../../core/merged-projects/same-resource';
import { type ResourceTotals, resourceProfile, resourceTotals } from '../../core/reports/analysis/resource-profile';
import { byId } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { useWindowChoice } from '../../state/window-choice';
import { type Choice, Select } from '../../ui/controls/choices';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { Segmented } from '../../ui/controls/segmented';
import { Swatch } from '../../ui/controls/swatch';
import { shownColor } from '../charts/chart-figure';
import type { WantedBox } from '../charts/chart-place';
import { fittedBox } from '../charts/scale';
import { StackedHistogram } from '../charts/stacked-histogram';
import { Figure } from '../figure';
import { NoResources } from '../no-resources';
import { usePrintedPages } from '../printing/printed-drawing';
import type { SheetRoom } from '../printing/sheet-plan';
import { AnalysisPane } from './analysis-pane';
import { figure } from './figure-column';
import { useDataDateMarker, usePlaybackMarker } from './time-markers';

interface ResourceProfileViewProps {
  /** Where it is not one pane among others, this is what is printed. */
  isPrinted?: boolean | undefined;
}

/** How much of each resource the open project needs from week to week, and in all. */
export function ResourceProfileView({ isPrinted }: ResourceProfileViewProps) {
  // An edit shows in the table first: adding up a large project takes longer.
  const schedule = useDeferredValue(projectStore.useValue((state) => state.schedule));
  // A missing schedule and one without resources get different notes, so the schedule has to be
  // tested first.
  if (!schedule) return <p className="analysis-note">Load a schedule first.</p>;
  if (schedule.resources.length > 0) return <ResourceUse schedule={schedule} isPrinted={isPrinted} />;
  return (
    <div className="analysis-note">
      <NoResources />
    </div>
  );
}

/**
 * The choice that names no single resource. It shares a list with the ids of resources, so it has
 * to differ from all of them.
 */
const all = '';

function ResourceUse({ schedule, isPrinted }: ResourceProfileViewProps & { schedule: Schedule }) {
  const resources = distinctResources(schedule);
  // Any text is accepted here, so the remembered id may belong to a resource that the open
  // schedule does not have.
  const [wanted, setWanted] = useWindowChoice('resource', aText, all);
  const [dates, setDates] = useWindowChoice('dates', oneOf(['current', 'baseline']), 'current');
  const choices = useMemo(
    (): Choice<string>[] => [
      [all, 'All labour and equipment'],
      ...resources.map((resource): Choice<string> => [resource.id, codeAndName(resource)]),
    ],
    [resources],
  );
  // Undefined both for `all` and for an id that is not found. The chart then covers all resources,
  // and the `Select` falls back to `all` in the same way, so the two agree.
  const chosen = byId(resources).get(wanted);
  const shown = { schedule, chosen, baseline: dates === 'baseline' };
  // The two choices shape the chart. The table lists the totals of the whole schedule whatever is
  // chosen.
  return (
    <AnalysisPane
      bar={
        <>
          <Select title="Resources shown" value={chosen?.id ?? all} options={choices} onChange={setWanted} />
          <Segmented
            label="Dates"
            value={dates}
            options={[
              ['current', 'Current'],
              ['baseline', 'Baseline'],
            ]}
            onChange={setDates}
          />
        </>
      }
      chart={(box) => <Weeks {...shown} box={box} />}
    >
      {isPrinted && <PrintedProfile {...shown} />}
      <Grid
        label="Resources"
        columns={columns}
        rows={resourceTotals(schedule)}
        keyOf={({ resource }) => resource.id}
        isLong
        hasFigures
      />
    </AnalysisPane>
  );
}

interface ShownProfile {
  schedule: Schedule;
  /**
   * Undefined stands for all resources together.
   */
  chosen: Resource | undefined;
  baseline: boolean;
}

/** Has the view printed for as long as it is shown. */
function PrintedProfile(profile: ShownProfile) {
  // A component around a hook, since a hook may not be called conditionally but a component may be
  // rendered so. Mounting it turns the printing on, and unmounting it ends that.
  usePrintedPages((room) => profilePages(profile, room));
  return null;
}

/** The chart stands on the first page, and the resources go on below it from page to page. */
function profilePages(profile: ShownProfile, { width, height }: SheetRoom): ReactNode[] {
  const totals = resourceTotals(profile.schedule);
  // The chart gets the upper half of the page less its titles: on a height of 1000 that is 500 -
  // 60 = 440.
  const chart = fittedBox(width, height / 2 - roomForTitles, false);
  // As high as on the screen, which the user can choose.
  const rowHeight = document.querySelector<HTMLElement>('.analysis .grid tr')?.offsetHeight ?? 34;
  // One row is taken off for the head of the table. With rows of 34, a room of 500 gives floor(498
  // / 34) - 1 = 13 rows, and one of 1000 gives 28. The minimum of 1 matters: with 0 rows `end`
  // would stand still and the loop below would not finish.
  const rowsIn = (room: number) => Math.max(1, Math.floor((room - 2) / rowHeight) - 1);
  // With those numbers, 50 resources fall into rows 0 to 12, 13 to 40 and 41 to 49. `first` has to
  // take the old `end` before `end` moves on. The last `end` may lie past the list, as `slice`
  // stops at its end. An empty list would give no page, and so no chart.
  const pages: ReactNode[] = [];
  for (let first = 0, end = rowsIn(height / 2); first < totals.length; first = end, end += rowsIn(height)) {
    pages.push(
      <div key={first} style={{ '--chart-height': `${chart.height}px` } as CSSProperties}>
        {first === 0 && <Weeks {...profile} box={chart} />}
        <div className="analysis-tables">
          <Grid label="Resources" columns={columns} rows={totals.slice(first, end)} hasFigures />
        </div>
      </div>,
    );
  }
  return pages;
}

/** Over the chart, in pixels. */
const roomForTitles = 60;

interface WeeksProps extends ShownProfile {
  /**
   * From the pane on the screen, from `fittedBox` on paper.
   */
  box: WantedBox;
}

/** On its own, so that playback moves its marker and draws nothing else anew. */
function Weeks({ schedule, chosen, baseline, box }: WeeksProps) {
  // The histogram is given one marker: the data date, or the playback date where there is none.
  // Both hooks run in any case, because hooks may not depend on a condition.
  const dataDate = useDataDateMarker(schedule);
  const playback = usePlaybackMarker();
  return (
    <StackedHistogram
      {...resourceProfile(schedule, { resourceId: chosen?.id, baseline })}
      title={`Weekly ${chosen?.name ?? 'resource'} usage (${baseline ? 'baseline budget' : 'actual to date, then remaining'})`}
      unit={chosen?.unit ?? 'h'}
      marker={dataDate ?? playback}
      dateForm={prefsStore.useValue(({ dateFormat }) => dateFormat)}
      box={box}
    />
  );
}

/**
 * A constant, unlike columns that follow the user's terms or the playback date. The unit stands
 * with the rate and the budget quantity, and the actual and remaining quantities beside them are
 * in the same one. Several prices are joined, so 80 and 95 for a resource in hours read "80 to
 * 95/h".
 */
const columns: GridColumn<ResourceTotals>[] = [
  {
    head: 'Resource',
    // The name is repeated as a tooltip, for when the column is too narrow for it.
    cell: ({ resource, color }) => (
      <span className="inline" title={codeAndName(resource)}>
        <Swatch color={shownColor(color)} />
        <span>{codeAndName(resource)}</span>
      </span>
    ),
  },
  { head: 'Type', width: 76, cell: ({ resource }) => resourceTypeLabels[resource.type] },
  figure(
    'Rate',
    ({ resource, prices }) => `${prices.map((price) => formatNumber(price)).join(' to ')}/${resource.unit}`,
  ),
  figure('Budget qty', ({ resource, budgetQty }) => <Figure value={budgetQty} unit={resource.unit} />),
  figure('Actual', ({ actualQty }) => <Figure value={actualQty} />),
  figure('Remaining', ({ remainingQty }) => <Figure value={remainingQty} />),
  figure('Budget cost', ({ budgetCost }) => <Figure value={budgetCost} />),
  figure('Actual cost', ({ actualCost }) => <Figure value={actualCost} />),
];
