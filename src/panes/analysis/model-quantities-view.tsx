/*
 * Shows how much of a chosen quantity of the 3D model is installed at the playback date, as tiles,
 * a cumulative curve and a table of groups. `Quantities` does the slow work of linking elements to
 * the schedule and adding them up, and keeps the results in memos. `Tiles`, `Curve` and `Groups`
 * read the playback date themselves and ask the prepared results for that moment. Reading the date
 * any higher up would redraw the whole view at each step of playback.
 */
import { useDeferredValue, useMemo, useState } from 'react';
import { formatDay } from '../../basics/dates';
import { roundTo } from '../../basics/numbers';
import { wholePercent } from '../../basics/texts';
import { importModel } from '../../commands/files/import-model';
import type { ModelElement } from '../../core/model/records';
import {
  countKey,
  installation,
  installedQuantities,
  type LinkedQuantity,
  linkedQuantities,
  type QuantityGroup,
  quantityCurve,
  quantityPropertyKeys,
  totalQuantity,
} from '../../core/reports/analysis/quantities';
import type { ChartSeries } from '../../core/reports/chart-series';
import { formatCompact } from '../../core/reports/texts';
import type { Schedule } from '../../core/schedule/schedule';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { useTerms } from '../../state/terms';
import { type Choice, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { Segmented } from '../../ui/controls/segmented';
import type { WantedBox } from '../charts/chart-place';
import { LineChart } from '../charts/line-chart';
import { CommandButton } from '../command-button';
import { AnalysisPane } from './analysis-pane';
import { figure } from './figure-column';
import { MetricTile } from './metric-tile';
import { usePlaybackMarker } from './time-markers';

/**
 * Decides both how `installedQuantities` groups and what the first column of the table is called.
 */
type Grouping = 'type' | 'activity';
/**
 * Writes a quantity as text. The same one goes to tiles and table, so that both show an amount
 * alike.
 */
type Format = (value: number) => string;

/** How much of a quantity of the 3D model is in place at the playback date. */
export function ModelQuantitiesView() {
  // The 3D view shows a change first: adding up a large model takes longer.
  const schedule = useDeferredValue(projectStore.useValue((state) => state.schedule));
  const elements = useDeferredValue(projectStore.useValue((state) => state.elements));
  // Both are needed. A missing schedule is reported first, even if the model is missing too, so
  // the import button below appears just when a schedule is already there.
  if (schedule && elements.length > 0) return <Quantities schedule={schedule} elements={elements} />;
  if (!schedule) return <p className="analysis-note">Load a schedule and a model first.</p>;
  return (
    <div className="analysis-note inline">
      <span>Load a model first:</span>
      <CommandButton command={importModel} title="IFC, glTF / GLB, OBJ, STL or FBX" look="framed">
        {importModel.label}
      </CommandButton>
    </div>
  );
}

/**
 * Must not read `state.time`: the three parts below it do so on their own.
 */
function Quantities({ schedule, elements }: { schedule: Schedule; elements: readonly ModelElement[] }) {
  const links = projectStore.useValue((state) => state.links);
  const profiles = projectStore.useValue((state) => state.profiles);
  const source = projectStore.useValue((state) => state.sim.dateSource);
  // Local state, so the quantity and the grouping start afresh when the view is mounted again.
  const [wanted, setWanted] = useState('');
  const [by, setGrouping] = useState<Grouping>('type');
  // The element count comes last, so the list has at least one entry and `keys[0]` exists. It is
  // the default just for models without quantity properties.
  const keys = [...quantityPropertyKeys(elements), countKey];
  // A wanted property may be missing after another model is loaded. The first key then steps in,
  // while the wish is kept in case the property comes back.
  const key = keys.includes(wanted) ? wanted : keys[0];
  const format = key === countKey ? formatCount : formatCompact;
  // The part after the last dot, so "Walls.NetVolume" gives "NetVolume". Without a dot
  // `lastIndexOf` returns -1, the slice begins at 0 and the whole key remains.
  const word = key === countKey ? 'elements' : key.slice(key.lastIndexOf('.') + 1);

  // Three memos in steps: a new quantity or link runs all of them, while a change of grouping or
  // date source recalculates the groups and leaves the linking and the curve as they are.
  const quantities = useMemo(
    () => linkedQuantities(schedule, elements, links, profiles, key),
    [schedule, elements, links, profiles, key],
  );
  const groups = useMemo(() => installedQuantities(quantities, by, source), [quantities, by, source]);
  const curve = useMemo(() => quantityCurve(schedule, quantities, 40), [schedule, quantities]);
  return (
    <AnalysisPane
      bar={
        <>
          <Select
            title="Quantity"
            value={key}
            options={keys.map((name): Choice<string> => [name, name === countKey ? 'Element count' : name])}
            onChange={setWanted}
          />
          <Segmented
            label="Groups"
            value={by}
            options={[
              ['type', 'By type'],
              ['activity', 'By task'],
            ]}
            onChange={setGrouping}
          />
        </>
      }
      tiles={<Tiles quantities={quantities} word={word} format={format} />}
      chart={(box) => <Curve title={`Installed ${word}, cumulative`} box={box} series={curve} />}
    >
      <Groups groups={groups} by={by} format={format} />
    </AnalysisPane>
  );
}

/* What follows is drawn at every frame of playback, and the rest of the view is not. */

interface TilesProps {
  /**
   * Includes quantities without an activity, which `Tiles` adds up separately.
   */
  quantities: readonly LinkedQuantity[];
  word: string;
  format: Format;
}

/**
 * The total also counts what is not scheduled, so "Remaining" is not confined to work that has
 * dates. With 30 of 120 installed, the tiles show 30, "25% of total" as the hint, and 90
 * remaining.
 */
function Tiles({ quantities, word, format }: TilesProps) {
  const time = projectStore.useValue((state) => state.time);
  const source = projectStore.useValue((state) => state.sim.dateSource);
  // `time` is left out of the dependencies on purpose. `installation` prepares a function once,
  // and each step of playback merely calls it with the new date.
  const { total, unscheduled, installedAt } = useMemo(
    () => ({
      total: totalQuantity(quantities),
      unscheduled: totalQuantity(quantities.filter(({ activity }) => !activity)),
      installedAt: installation(quantities, source),
    }),
    [quantities, source],
  );
  const installed = installedAt(time);
  return (
    <>
      <MetricTile label={`Total ${word}`} value={format(total)} />
      <MetricTile
        label={`Installed by ${formatDay(time)}`}
        value={format(installed)}
        hint={`${shareOf(installed, total)} of total`}
      />
      <MetricTile label="Remaining" value={format(total - installed)} />
      <MetricTile
        label="Not scheduled"
        value={format(unscheduled)}
        tone={unscheduled > 0 ? 'bad' : undefined}
        hint="Quantity on elements with no link"
      />
    </>
  );
}

function Curve(chart: { title: string; box: WantedBox; series: readonly ChartSeries[] }) {
  const playback = usePlaybackMarker();
  // The array is kept while the marker is the same, so that a redraw for another reason gives the
  // chart the same list.
  const markers = useMemo(() => [playback], [playback]);
  const dateForm = prefsStore.useValue(({ dateFormat }) => dateFormat);
  return <LineChart {...chart} markers={markers} dateForm={dateForm} />;
}

interface GroupsProps {
  groups: readonly QuantityGroup[];
  by: Grouping;
  format: Format;
}

/**
 * Reads the date itself, and so redraws the table during playback without `Quantities` above it.
 */
function Groups({ groups, by, format }: GroupsProps) {
  const time = projectStore.useValue((state) => state.time);
  const terms = useTerms();
  const head = by === 'type' ? 'IFC type' : terms.activity;
  // Made anew at every drawing, because two of the columns depend on `time`. They call
  // `installedAt` twice for a row, so that function has to stay quick.
  const columns: GridColumn<QuantityGroup>[] = [
    { head, cell: ({ label }) => label },
    figure('Elements', ({ elements }) => formatCount(elements)),
    figure('Quantity', ({ quantity }) => format(quantity)),
    figure('Installed', ({ installedAt }) => format(installedAt(time))),
    figure('%', ({ quantity, installedAt }) => shareOf(installedAt(time), quantity), 48),
  ];
  return (
    <Grid
      label={`By ${head}`}
      columns={columns}
      rows={groups}
      keyOf={({ key }) => key}
      isLong
      hasFigures
      empty={noneYet('linked elements', 'The Rules tab links many at once.')}
    />
  );
}

/**
 * A total of zero counts as 0%, since dividing by it would give NaN. Otherwise 30 of 120 is 0.25,
 * shown as 25%.
 */
function shareOf(installed: number, total: number): string {
  return wholePercent(total === 0 ? 0 : installed / total);
}

/** Five elements are "5", not "5.0". */
function formatCount(count: number): string {
  // Up to ten the number is written as JavaScript prints it, which adds no decimals to a whole
  // one. From 10 on, `formatCompact` decides.
  return count < 10 ? `${roundTo(count, 1)}` : formatCompact(count);
}
