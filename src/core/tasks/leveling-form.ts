import { withFields } from '../../basics/unchanged';
import { type LevelingOptions, levelingPriorities } from '../schedule/options';
import type { Schedule } from '../schedule/schedule';

/** By what tasks get their resources first. */
const levelingOrders = {
  id: ['activity-id'],
  standard: ['total-float', 'early-start', 'msp-priority'],
  priority: ['msp-priority', 'total-float', 'early-start'],
} as const;

/** The options of levelling as a form shows them. */
export interface LevelingForm {
  /** "stored" stands for an order that the form has no name for. */
  order: keyof typeof levelingOrders | 'stored';
  /** Only within the slack, which keeps the finish of the project as well. */
  isWithinSlack: boolean;
}

/** A project that has no order yet is levelled by the standard one. */
export function levelingFormOf({ levelingOptions = {} }: Schedule): LevelingForm {
  const isWithinSlack = levelingOptions.levelWithinFloat ?? false;
  if (!hasOrder(levelingOptions)) return { order: 'standard', isWithinSlack };
  const stored = levelingPriorities(levelingOptions).map(({ field, desc }) => (desc ? `${field} desc` : field));
  const orders = Object.keys(levelingOrders) as (keyof typeof levelingOrders)[];
  const order = orders.find((name) => levelingOrders[name].join() === stored.join()) ?? 'stored';
  return { order, isWithinSlack };
}

/** The options by which a project is levelled, with what was changed in a form. */
export function changedLevelingOptions(
  { levelingOptions = {} }: Schedule,
  { order, isWithinSlack }: Partial<LevelingForm>,
): Partial<LevelingOptions> {
  const options = { ...levelingOptions };
  const newOrder = order ?? (hasOrder(levelingOptions) ? 'stored' : 'standard');
  if (newOrder !== 'stored') options.priorities = levelingOrders[newOrder].map((field) => ({ field }));
  if (isWithinSlack === undefined) return options;
  return { ...options, levelWithinFloat: isWithinSlack, preserveFinish: isWithinSlack };
}

/** The project with these options; the very same one when nothing was changed in the form. */
export function withLevelingForm(schedule: Schedule, changes: Partial<LevelingForm>): Schedule {
  if (Object.keys(changes).length === 0) return schedule;
  return withFields(schedule, { levelingOptions: changedLevelingOptions(schedule, changes) });
}

function hasOrder({ priority, priorities }: Partial<LevelingOptions>): boolean {
  return priority !== undefined || priorities !== undefined;
}
