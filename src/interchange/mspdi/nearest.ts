import { type Activity, type ConstraintType, durationTypeOf } from '../../core/schedule/activity';

/** The fields of which Microsoft Project knows fewer values. */
type Narrower = Pick<Activity, 'type' | 'durationType' | 'constraint'>;

/** What a task has in Microsoft Project where that has no word for it: the nearest that there is, which is what comes back. */
export function nearestInMsp({ type, constraint, ...activity }: Narrower): Narrower {
  const durationType = durationTypeOf(activity);
  return {
    type: type === 'loe' || type === 'resource-dependent' ? 'task' : type,
    durationType: durationType === 'fixed-duration-units-time' ? 'fixed-duration-units' : durationType,
    constraint: constraint && { ...constraint, type: mandatoryAs[constraint.type] ?? constraint.type },
  };
}

const mandatoryAs: Partial<Record<ConstraintType, ConstraintType>> = {
  'mandatory-start': 'start-on',
  'mandatory-finish': 'finish-on',
};
