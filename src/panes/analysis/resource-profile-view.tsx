import { useDeferredValue, useMemo, useState } from 'react';
import { roundTo } from '../../basics/numbers';
import { type ResourceTotals, resourceProfile, resourceTotals } from '../../core/reports/analysis/resource-profile';
import { byId } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { Segmented } from '../../ui/controls/segmented';
import { Swatch } from '../../ui/controls/swatch';
import { shownColor } from '../charts/chart-figure';
import type { ChartBox } from '../charts/scale';
import { StackedHistogram } from '../charts/stacked-histogram';
import { Figure } from '../figure';
import { NoResources } from '../no-resources';
import { AnalysisPane } from './analysis-pane';
import { figure } from './figure-column';
import { useDataDateMarker, usePlaybackMarker } from './time-markers';

/** How much of each resource the open project needs from week to week, and in all. */
export function ResourceProfileView() {
  // An edit shows in the table first: adding up a large project takes longer.
  const schedule = useDeferredValue(projectStore.useValue((state) => state.schedule));
  if (!schedule) return <p className="analysis-note">Load a schedule first.</p>;
  if (schedule.resources.length > 0) return <ResourceUse schedule={schedule} />;
  return (
    <div className="analysis-note">
      <NoResources />
    </div>
  );
}

const all = '';

function ResourceUse({ schedule }: { schedule: Schedule }) {
  const { resources } = schedule;
  const [wanted, setWanted] = useState(all);
  const [baseline, setBaseline] = useState(false);
  const choices = useMemo(
    (): Choice<string>[] => [
      [all, 'All labour and equipment'],
      ...resources.map((resource): Choice<string> => [resource.id, fullName(resource)]),
    ],
    [resources],
  );
  const chosen = byId(resources).get(wanted);
  return (
    <AnalysisPane
      bar={
        <>
          <Select title="Resources shown" value={chosen?.id ?? all} options={choices} onChange={setWanted} />
          <Segmented
            label="Dates"
            value={baseline}
            options={[
              [false, 'Current'],
              [true, 'Baseline'],
            ]}
            onChange={setBaseline}
          />
        </>
      }
      chart={(box) => <Weeks schedule={schedule} chosen={chosen} baseline={baseline} box={box} />}
    >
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

interface WeeksProps {
  schedule: Schedule;
  chosen: Resource | undefined;
  baseline: boolean;
  box: ChartBox;
}

/** On its own, so that playback moves its marker and draws nothing else anew. */
function Weeks({ schedule, chosen, baseline, box }: WeeksProps) {
  const dataDate = useDataDateMarker(schedule);
  const playback = usePlaybackMarker();
  return (
    <StackedHistogram
      {...resourceProfile(schedule, { resourceId: chosen?.id, baseline })}
      title={`Weekly ${chosen?.name ?? 'resource'} usage (${baseline ? 'baseline budget' : 'actual to date, then remaining'})`}
      unit={chosen?.unit ?? 'h'}
      marker={dataDate ?? playback}
      box={box}
    />
  );
}

const fullName = ({ code, name }: Resource) => `${code} – ${name}`;

const columns: GridColumn<ResourceTotals>[] = [
  {
    head: 'Resource',
    cell: ({ resource, color }) => (
      <span className="inline" title={fullName(resource)}>
        <Swatch color={shownColor(color)} />
        <span>{fullName(resource)}</span>
      </span>
    ),
  },
  { head: 'Type', width: 76, cell: ({ resource }) => resource.type },
  figure('Rate', ({ resource }) => `${roundTo(resource.pricePerUnit, 2)}/${resource.unit}`),
  figure('Budget qty', ({ resource, budgetQty }) => <Figure value={budgetQty} unit={resource.unit} />),
  figure('Actual', ({ actualQty }) => <Figure value={actualQty} />),
  figure('Remaining', ({ remainingQty }) => <Figure value={remainingQty} />),
  figure('Budget cost', ({ budgetCost }) => <Figure value={budgetCost} />),
  figure('Actual cost', ({ actualCost }) => <Figure value={actualCost} />),
];
