import {
  type ExecutionMetric,
  executionMetrics,
  isExecutionMetric,
} from '../../core/reports/metrics/execution-metrics';
import { metricLabels } from '../../core/reports/metrics/metric-labels';

interface MetricSelectProps {
  /** Empty for none. */
  value: string;
  onChange: (id: string) => void;
  /** The words for no metric, where that is a choice. */
  none?: string;
  /** Its name and tooltip, where no label stands around it. */
  title?: string;
  /** Leaves out metrics by their id. */
  accepts?: ((id: string) => boolean) | undefined;
}

/** One of the metrics, in their groups. One that is not offered here, as from a later version, is shown as it is. */
export function MetricSelect({ value, onChange, none, title, accepts = () => true }: MetricSelectProps) {
  const label = Object.hasOwn(metricLabels, value) ? metricLabels[value] : undefined;
  const isOffered = value === '' ? none !== undefined : label !== undefined && accepts(value);
  return (
    <select title={title} aria-label={title} value={value} onChange={({ target }) => onChange(target.value)}>
      {none !== undefined && <option value="">{none}</option>}
      {!isOffered && <option value={value}>{label ?? value}</option>}
      {metricGroups.map(([group, metrics]) => (
        <optgroup key={group} label={group}>
          {metrics
            .filter(({ id }) => accepts(id))
            .map(({ id, label, hint }) => (
              <option key={id} value={id} title={hint}>
                {label}
              </option>
            ))}
        </optgroup>
      ))}
    </select>
  );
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
