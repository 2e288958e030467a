import { withFields } from '../../../basics/unchanged';
import { type LevelingOptions, levelingPriorities } from '../../schedule/options';
import type { Schedule } from '../../schedule/schedule';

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

/** A project that has no order of its own is offered the standard one. */
export function levelingFormOf({ levelingOptions = {} }: Schedule): LevelingForm {
  const { levelWithinFloat: isWithinSlack = false, priority, priorities } = levelingOptions;
  if (priority === undefined && priorities === undefined) return { order: 'standard', isWithinSlack };
  const stored = levelingPriorities(levelingOptions).map(({ field, desc }) => (desc ? `${field} desc` : field));
  const orders = Object.keys(levelingOrders) as (keyof typeof levelingOrders)[];
  const order = orders.find((name) => levelingOrders[name].join() === stored.join()) ?? 'stored';
  return { order, isWithinSlack };
}

/** The options that the form gives a project in which this was changed. All others are not its business. */
export function chosenLevelingOptions(schedule: Schedule, changes: Partial<LevelingForm>): Partial<LevelingOptions> {
  const { order } = { ...levelingFormOf(schedule), ...changes };
  const { isWithinSlack } = changes;
  return {
    ...(order !== 'stored' && { priorities: levelingOrders[order].map((field) => ({ field })) }),
    ...(isWithinSlack !== undefined && { levelWithinFloat: isWithinSlack, preserveFinish: isWithinSlack }),
  };
}

/** The project with these options; the very same one when nothing was changed in the form. */
export function withLevelingForm(schedule: Schedule, changes: Partial<LevelingForm>): Schedule {
  if (Object.keys(changes).length === 0) return schedule;
  const levelingOptions = { ...schedule.levelingOptions, ...chosenLevelingOptions(schedule, changes) };
  return withFields(schedule, { levelingOptions });
}
