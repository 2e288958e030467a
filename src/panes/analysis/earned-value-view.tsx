/*
 * Compares what the open project planned, earned and spent, by cost or by labour hours. The
 * schedule comes from the project store, is deferred and counted, and goes through one call of
 * `earnedValueFigures`, whose parts feed the tiles, the curve and the tables. Basis and curve form
 * are window choices, while the basis in force also depends on whether the project is measured by
 * cost. The playback date is read inside the curve alone, so the tables are not redrawn as it
 * moves.
 */
import { useDeferredValue, useMemo } from 'react';
import { formatDay } from '../../basics/dates';
import { oneOf } from '../../basics/shapes';
import { wholePercent } from '../../basics/texts';
import { utcDayStart } from '../../basics/time';
import type { EvBasis, EvMetrics } from '../../core/cost/earned-value';
import type { SCurvePoint } from '../../core/cost/s-curve';
import {
  curveLines,
  type EarnedValueFigures,
  earnedValueFigures,
} from '../../core/reports/analysis/earned-value-figures';
import type { ChartSeries } from '../../core/reports/chart-series';
import { projectMeasure, wasSpent } from '../../core/reports/metrics/project-figures';
import { formatCompact, formatDecimals } from '../../core/reports/texts';
import { balanceTone, indexTone, type Tone, toneByBaseline } from '../../core/reports/tones';
import { noBaselineText } from '../../core/schedule/assigned-baseline';
import { countedSchedule } from '../../core/schedule/counted';
import { datesDiffer } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { useShownLayout } from '../../state/config-store';
import { prefsStore } from '../../state/prefs-store';
import { projectStore } from '../../state/project-store';
import { useTerms } from '../../state/terms';
import { useWindowChoice } from '../../state/window-choice';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { Segmented } from '../../ui/controls/segmented';
import type { WantedBox } from '../charts/chart-place';
import { LineChart } from '../charts/line-chart';
import { Figure } from '../figure';
import { NoResources } from '../no-resources';
import { AnalysisPane } from './analysis-pane';
import { figure } from './figure-column';
import { MetricTile } from './metric-tile';
import { useDataDateMarker, usePlaybackMarker } from './time-markers';

/** Plan, progress and cost of the open project against each other. */
export function EarnedValueView() {
  // An edit shows in the table first: adding up a large project takes longer.
  const schedule = useDeferredValue(projectStore.useValue((state) => state.schedule));
  // `EarnedValue` is mounted with a schedule at hand, so neither it nor the parts below it have to
  // deal with a missing one.
  return schedule ? (
    <EarnedValue schedule={countedSchedule(schedule)} />
  ) : (
    <p className="analysis-note">Load a schedule first.</p>
  );
}

/**
 * Its hooks stand above the early return for an empty project. A hook added further down would be
 * skipped there, and React needs the same hooks in the same order at every render.
 */
function EarnedValue({ schedule }: { schedule: Schedule }) {
  const terms = useTerms();
  // This is what the user asked for, not what is shown: `basis` below may differ from it.
  const [wanted, setWanted] = useWindowChoice<EvBasis>('basis', oneOf(['cost', 'hours']), 'cost');
  const [curveForm, setCurveForm] = useWindowChoice('curve', oneOf(['chart', 'table']), 'chart');
  const hasCurveTable = curveForm === 'table';
  const hasCost = projectMeasure(schedule) === 'cost';
  // Without costs the hours are shown whatever was asked for. The wish itself is not overwritten,
  // so a project that gains costs goes back to it.
  const basis = hasCost ? wanted : 'hours';
  // Amounts of cost are written without a unit, hours with "h".
  const unit = basis === 'cost' ? '' : 'h';
  const { metrics, curve, series, wbs } = earnedValueFigures(schedule, basis);
  // Made once, because both the note for an empty project and the bar of the full view show it.
  const basisSwitch = <CostHoursSwitch value={basis} onChange={setWanted} hasCost={hasCost} />;
  // A budget of zero is not enough to call the project empty. Where something was spent without a
  // budget, the view still has actual figures to show.
  if (metrics.bac === 0 && !wasSpent(schedule, basis)) {
    // The switch stays in reach when the project has costs, since one basis can be empty while the
    // other is not. Without costs it is left out, as hours would be its one usable option.
    return (
      <div className="analysis-note">
        {hasCost && basisSwitch}
        {schedule.resources.length === 0 ? (
          <NoResources />
        ) : (
          <p>{hasCost ? `No ${basisNames[basis]} yet.` : <NoBudget tab={`${terms.activity} tab`} />}</p>
        )}
      </div>
    );
  }
  const withoutBaseline = noBaselineText(schedule);
  // In lower case, as it stands inside a sentence. The callback below has a parameter of the same
  // name, which is a project's own date and not this word. Those dates are compared by the day, so
  // 08:00 and 17:00 of one UTC day count as the same.
  const dataDate = terms.dataDate.toLowerCase();
  const asOf = datesDiffer(schedule, ({ dataDate = null }) => dataDate && utcDayStart(dataDate))
    ? `the ${dataDate} of each project`
    : `${schedule.dataDate === null ? 'today' : dataDate} ${formatDay(schedule.dataDate)}`;
  // `chart` is a function because the box is known only once the pane has measured itself.
  return (
    <AnalysisPane
      bar={
        <>
          {basisSwitch}
          <span className="muted">{`As of ${asOf}`}</span>
          {withoutBaseline && <span className="muted">{withoutBaseline}</span>}
        </>
      }
      tiles={<Tiles schedule={schedule} metrics={metrics} unit={unit} />}
      chart={(box) => (
        <Curve
          schedule={schedule}
          title={`Cumulative ${basisNames[basis]} (S-curve)`}
          box={box}
          series={series}
          unit={unit}
        />
      )}
    >
      <div className="analysis-bar">
        <h3>By {terms.wbs}</h3>
        <button type="button" className="link" onClick={() => setCurveForm(hasCurveTable ? 'chart' : 'table')}>
          {hasCurveTable ? 'Hide curve table' : 'Show curve as table'}
        </button>
      </div>
      <Grid
        label={`By ${terms.wbs}`}
        columns={wbsColumns(terms.wbs, schedule)}
        rows={wbs}
        keyOf={({ node }) => node.id}
        isLong
        hasFigures
        empty={`No budget belongs to a ${terms.wbs} element.`}
      />
      {hasCurveTable && <Grid label="Curve" columns={curveColumns} rows={curve} isLong hasFigures />}
    </AnalysisPane>
  );
}

/**
 * Used inside titles and sentences, such as "No labour hours yet.". The `Record` type makes the
 * compiler ask for a name when a basis is added.
 */
const basisNames: Record<EvBasis, string> = { cost: 'cost', hours: 'labour hours' };

/** Says how to get one. The P6 layout has no tab for the activity, but its details below the table. */
function NoBudget({ tab }: { tab: string }) {
  // Asked for here, so that the view depends on the layout just while this note is shown. In the
  // P6 layout the given `tab` is ignored.
  const isP6 = useShownLayout() === 'p6';
  return noneYet(
    'costs or labour hours',
    `Assign resources in the ${isP6 ? 'Activity Details' : tab}, or import a resource-loaded P6 / MS Project file.`,
  );
}

interface CostHoursSwitchProps {
  /**
   * The basis in force, which is "hours" without costs even if cost was chosen.
   */
  value: EvBasis;
  onChange: (basis: EvBasis) => void;
  hasCost: boolean;
}

/**
 * Without costs the cost option is disabled rather than removed. It is then not the selected one
 * either, because the caller passes "hours".
 */
function CostHoursSwitch({ value, onChange, hasCost }: CostHoursSwitchProps) {
  return (
    <Segmented
      label="Basis"
      value={value}
      options={[
        ['cost', 'Cost'],
        ['hours', 'Labour hours'],
      ]}
      disabled={hasCost ? undefined : 'cost'}
      onChange={onChange}
    />
  );
}

interface TilesProps {
  schedule: Schedule;
  metrics: EvMetrics;
  /**
   * Empty for cost, "h" for hours. The indices are ratios and are written without it.
   */
  unit: string;
}

/**
 * SPI and CPI get their tones in different ways. SPI is measured against the plan, so
 * `toneByBaseline` has a say in it, while CPI compares earned with actual and takes its tone
 * directly.
 */
function Tiles({ schedule, metrics, unit }: TilesProps) {
  const { bac, pv, ev, ac, spi, cpi, eac, eacCpi, vac, plannedPct, earnedPct } = metrics;
  const amount = (value: number) => <Figure value={value} unit={unit} />;
  // The hint is a plain string, so this amount is formatted as text instead of through `Figure`.
  // With a budget of 1000 and a CPI of 0.8, BAC/CPI comes to 1250; where there is no such
  // forecast, a dash stands in its place.
  const byPerformance = eacCpi === null ? '–' : formatCompact(eacCpi, unit);
  return (
    <>
      <MetricTile label="Budget (BAC)" value={amount(bac)} />
      <MetricTile
        label="Planned (PV)"
        value={amount(pv)}
        hint={`${wholePercent(plannedPct)} of budget planned by the data date`}
      />
      <MetricTile label="Earned (EV)" value={amount(ev)} hint={`${wholePercent(earnedPct)} of budget earned`} />
      <MetricTile label="Actual (AC)" value={amount(ac)} />
      <MetricTile
        label="SPI"
        value={formatDecimals(spi, 2)}
        tone={toneByBaseline(schedule, indexTone(spi))}
        hint="Schedule performance: EV / PV"
      />
      <MetricTile label="CPI" value={formatDecimals(cpi, 2)} tone={indexTone(cpi)} hint="Cost performance: EV / AC" />
      <MetricTile
        label="EAC"
        value={amount(eac)}
        hint={`Actual + remaining. Performance-based (BAC/CPI): ${byPerformance}`}
      />
      <MetricTile label="VAC" value={amount(vac)} tone={balanceTone(vac)} hint="Budget minus EAC" />
    </>
  );
}

/**
 * All but `schedule` is spread into `LineChart`, so a field added here reaches the chart as well.
 */
interface CurveProps {
  schedule: Schedule;
  title: string;
  box: WantedBox;
  series: readonly ChartSeries[];
  unit: string;
}

/** On its own, so that playback moves its marker and draws nothing else anew. */
function Curve({ schedule, ...chart }: CurveProps) {
  const playback = usePlaybackMarker();
  const dataDate = useDataDateMarker(schedule);
  // The array keeps its identity until one of the markers changes. Without a data date the
  // playback marker stands alone, so the chart gets no null in its list.
  const markers = useMemo(() => (dataDate ? [playback, dataDate] : [playback]), [playback, dataDate]);
  const dateForm = prefsStore.useValue(({ dateFormat }) => dateFormat);
  return <LineChart {...chart} markers={markers} dateForm={dateForm} />;
}

type WbsRow = EarnedValueFigures['wbs'][number];

/**
 * A function, since the heading follows the user's terms and the tone of SPI depends on the
 * schedule. It uses `indexColumn` and `amountColumn`, constants defined further down, which works
 * because it is called while rendering, after the module has loaded. A constant array in this
 * place would throw.
 */
const wbsColumns = (wbs: string, schedule: Schedule): GridColumn<WbsRow>[] => [
  {
    head: wbs,
    // Depth shows as indentation: an element at depth 2 starts 1.6em in. The tooltip repeats code
    // and name for when the column cuts them off.
    cell: ({ node: { code, name }, depth }) => (
      <span title={`${code} ${name}`} style={{ paddingInlineStart: `${depth * 0.8}em` }}>
        {code} {name}
      </span>
    ),
  },
  ...(['bac', 'pv', 'ev', 'ac'] as const).map((id) => amountColumn(id)),
  indexColumn('spi', (tone) => toneByBaseline(schedule, tone)),
  indexColumn('cpi', (tone) => tone),
  amountColumn('eac'),
];

/**
 * `told` lets the caller change or withhold the tone before it becomes the class name. The column
 * is 40 wide instead of the usual 62, as an index with two decimals is short.
 */
const indexColumn = (id: 'spi' | 'cpi', told: (tone: Tone | undefined) => Tone | undefined) =>
  figure<WbsRow>(
    id.toUpperCase(),
    ({ metrics }) => <span className={told(indexTone(metrics[id]))}>{formatDecimals(metrics[id], 2)}</span>,
    40,
  );

/**
 * The cells carry no unit, unlike the tiles above them.
 */
const amountColumn = (id: 'bac' | 'pv' | 'ev' | 'ac' | 'eac') =>
  figure<WbsRow>(id.toUpperCase(), ({ metrics }) => <Figure value={metrics[id]} />);

/**
 * One column for each line of the chart, so table and chart cannot drift apart. The test is for
 * null and not for falsy values: a null leaves the cell empty, while a real zero is still shown as
 * a figure.
 */
const curveColumns: GridColumn<SCurvePoint>[] = [
  { head: 'Week', cell: ({ t }) => formatDay(t) },
  ...curveLines.map(({ id, label }) =>
    figure<SCurvePoint>(label, ({ [id]: value }) => value !== null && <Figure value={value} />),
  ),
];
