import {
  type ExecutionMetric,
  executionMetrics,
  isExecutionMetric,
} from '../../core/reports/metrics/execution-metrics';
import { metricLabels } from '../../core/reports/metrics/metric-labels';

interface MetricSelectProps extends MetricOptionGroupsProps {
  /** Empty for none. */
  value: string;
  onChange: (id: string) => void;
  /** The words for no metric, where that is a choice. */
  none?: string;
  /** Its name and tooltip, where no label stands around it. */
  title?: string;
}

/** One of the metrics. One that is not offered here, as from a later version, is shown as it is. */
export function MetricSelect({ value, onChange, none, title, accepts }: MetricSelectProps) {
  const isOffered =
    value === '' ? none !== undefined : Object.hasOwn(metricLabels, value) && (accepts?.(value) ?? true);
  return (
    <select title={title} aria-label={title} value={value} onChange={({ target }) => onChange(target.value)}>
      {none !== undefined && <option value="">{none}</option>}
      {!isOffered && <option value={value}>{Object.hasOwn(metricLabels, value) ? metricLabels[value] : value}</option>}
      <MetricOptionGroups accepts={accepts} />
    </select>
  );
}

interface MetricOptionGroupsProps {
  /** Leaves out metrics by their id. */
  accepts?: ((id: string) => boolean) | undefined;
}

/** The options of a choice of metrics, in their groups. */
export function MetricOptionGroups({ accepts = () => true }: MetricOptionGroupsProps) {
  return metricGroups.map(([label, metrics]) => (
    <optgroup key={label} label={label}>
      {metrics
        .filter(({ id }) => accepts(id))
        .map(({ id, label, hint }) => (
          <option key={id} value={id} title={hint}>
            {label}
          </option>
        ))}
    </optgroup>
  ));
}

const metrics = Object.entries(metricLabels).map(([id, label]) => {
  const known: ExecutionMetric | undefined = isExecutionMetric(id) ? executionMetrics[id] : undefined;
  return { id, label, group: known?.group, hint: known?.hint };
});

const metricGroups = (
  [
    ['Progress, dates and cost', undefined],
    ['Execution (BEI, CPLI, SPI(t), PPC)', 'Execution'],
    ['Schedule health (DCMA 14-point)', 'Schedule health (DCMA)'],
  ] as const
).map(([label, group]) => [label, metrics.filter((metric) => metric.group === group)] as const);
