import { treeRows } from '../../../basics/tree';
import { type EvBasis, type EvMetrics, wbsEvTable } from '../../cost/earned-value';
import { type SCurvePoint, sCurveSeries } from '../../cost/s-curve';
import { wbsTree } from '../../schedule/lookups';
import type { WbsNode } from '../../schedule/schedule';
import { seriesColor } from '../chart-colors';
import type { ChartSeries } from '../chart-series';
import { projectEarnedValue } from '../metrics/project-figures';
import { rememberedFigures } from '../remembered-figures';

/** What is said of a project's earned value, on screen and on paper. */
export interface EarnedValueFigures {
  metrics: EvMetrics;
  /** The running totals by week, and the lines that are drawn through them. */
  curve: SCurvePoint[];
  series: ChartSeries[];
  /** The WBS nodes with a budget or costs, each followed by those below it. */
  wbs: { node: WbsNode; depth: number; metrics: EvMetrics }[];
}

/** The figures of a project at its data date. */
export const earnedValueFigures = rememberedFigures((schedule, basis: EvBasis): EarnedValueFigures => {
  const curve = sCurveSeries(schedule, basis);
  const nodeMetrics = new Map(wbsEvTable(schedule, basis).map(({ wbs, metrics }) => [wbs.id, metrics]));
  return {
    metrics: projectEarnedValue(schedule, basis),
    curve,
    series: curveLines.map(({ id, label, short }, place) => ({
      id,
      label,
      short,
      color: seriesColor(place),
      dashed: id === 'forecast',
      points: curve.map((point) => ({ t: point.t, v: point[id] })),
    })),
    wbs: treeRows(wbsTree(schedule.wbs)).flatMap(({ node, depth }) => {
      const metrics = nodeMetrics.get(node.id);
      return metrics ? [{ node, depth, metrics }] : [];
    }),
  };
});

/** The amounts of the curve, in the order of their colours and columns. */
export const curveLines = [
  { id: 'pv', label: 'Planned', short: 'Plan' },
  { id: 'ev', label: 'Earned', short: 'Earned' },
  { id: 'ac', label: 'Actual', short: 'Actual' },
  { id: 'forecast', label: 'Forecast', short: 'Fcst' },
] as const;
