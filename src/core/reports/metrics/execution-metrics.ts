/**
 * Holds one fixed table of the metrics that compare a project with its baseline or judge how sound
 * its schedule is, each with a label, a group and a hint. The type of the ids, their list and the
 * guard for unknown ids are all derived from the keys of that table, so a metric is added there
 * and nowhere else in this module. Its figure comes from a record in execution-values that is
 * typed by the same ids, which does not compile until the new one has a function. The two helpers
 * at the end are hoisted, so the table can call them while the module loads.
 */
export interface ExecutionMetric {
  /**
   * A computed figure may add its period to this, as in ", last 7 days".
   */
  label: string;
  group: 'Execution' | 'Schedule health (DCMA)';
  /**
   * Counts may be put after it, such as "1 of 2.", so it has to end as a full sentence.
   */
  hint: string;
  /** Whether it compares the project with a baseline. */
  needsBaseline?: true;
}

/** The metrics of how a project keeps to its baseline, and of how sound its schedule is, as they are offered. */
export const executionMetrics = {
  bei: execution(
    'Baseline Execution Index (BEI)',
    'Activities completed ÷ activities the baseline planned to finish by the data date. 1.00 is on plan; DCMA flags below 0.95.',
  ),
  cpli: execution(
    'Critical Path Length Index (CPLI)',
    '(Remaining critical path length + float to the baseline finish) ÷ remaining critical path length. Below 0.95 the finish is hard to hold.',
  ),
  spiT: execution(
    'SPI(t) – earned schedule',
    'Earned schedule ÷ actual time. Like SPI but in time units, and it stays meaningful late in the project.',
  ),
  esFinish: execution(
    'Finish forecast by earned schedule',
    'Start + planned duration ÷ SPI(t): the finish if the schedule efficiency to date continues.',
  ),
  ppc: execution(
    'Percent Plan Complete (PPC)',
    'Of the activities the baseline planned to finish in the period, the share that did. Green from 90%, red below 75% (Last Planner convention).',
  ),
  startsOnTime: execution(
    'Starts on time',
    'Started activities whose actual start was no later than the baseline start (one day of tolerance).',
  ),
  finishesOnTime: execution(
    'Finishes on time',
    'Completed activities whose actual finish was no later than the baseline finish (one day of tolerance).',
  ),
  missingLogic: health('Missing logic', 'Open activities without a predecessor or a successor. DCMA: at most 5%.'),
  leads: health('Leads (negative lags)', 'Relationships with a negative lag. DCMA: none.'),
  lags: health('Relationships with lags', 'Relationships with a positive lag. DCMA: at most 5%.'),
  fsPct: health('Finish-to-start relationships', 'Share of relationships that are FS. DCMA: at least 90%.'),
  hardConstraints: health('Hard constraints', 'Open activities with a mandatory start or finish. DCMA: at most 5%.'),
  highFloat: health(
    'High float (> 44 days)',
    'Open activities with more than 44 working days of total float, often a sign of missing logic. DCMA: at most 5%.',
  ),
  negFloat: health(
    'Negative float',
    'Open activities with negative total float: the plan cannot meet a constraint or the deadline. DCMA: none.',
  ),
  longDuration: health(
    'Long durations (> 44 days)',
    'Open activities with more than 44 working days remaining; break them down. DCMA: at most 5%.',
  ),
  invalidDates: health('Invalid dates', 'Actual dates after the data date, or forecast dates before it. DCMA: none.'),
} as const satisfies Record<string, ExecutionMetric>;

export type ExecutionMetricId = keyof typeof executionMetrics;

/**
 * Object.keys gives plain strings, hence the cast. The order is that of the table, and the labels
 * for pickers follow it.
 */
export const executionMetricIds = Object.keys(executionMetrics) as readonly ExecutionMetricId[];

/**
 * Looks at own keys only: the `in` operator would also accept inherited names such as "toString".
 */
export function isExecutionMetric(id: string): id is ExecutionMetricId {
  return Object.hasOwn(executionMetrics, id);
}

function execution(label: string, hint: string): ExecutionMetric {
  return { label, group: 'Execution', hint, needsBaseline: true };
}

/**
 * Leaves needsBaseline out rather than setting it to false, which the type does not allow.
 */
function health(label: string, hint: string): ExecutionMetric {
  return { label, group: 'Schedule health (DCMA)', hint };
}
