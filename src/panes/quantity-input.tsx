import { useRef } from 'react';
import { roundTo } from '../basics/numbers';
import { withSettings } from '../basics/unchanged';
import { type AssignmentPart, withQuantityGiven } from '../core/cost/assignment-costs';
import type { Assignment } from '../core/schedule/resources';
import type { Schedule } from '../core/schedule/schedule';
import { UnitsInput } from './units-input';

interface QuantityInputProps {
  assignment: Assignment;
  part: AssignmentPart;
  onChange: (change: (assignment: Assignment, schedule: Schedule) => Assignment) => void;
  title?: string;
}

/** A quantity of an assignment. What is typed key by key costs as much as if it had been typed at once. */
export function QuantityInput({ assignment, part, onChange, title }: QuantityInputProps) {
  const first = useRef(assignment);
  const units = `${part}Qty` as const;
  return (
    <UnitsInput
      title={title}
      value={roundTo(assignment[units], 2)}
      onFocus={() => {
        first.current = assignment;
      }}
      onChange={(quantity) => {
        // Other units change the use of the resource too, which is a part of each cost, and what remains with its plan.
        const { budgetCost, actualCost, remainingCost, remainingQty, buckets, bucketsFrom, doneBefore } = first.current;
        const costs = { budgetCost, actualCost, remainingCost, doneBefore };
        const before = { remainingQty, buckets, bucketsFrom, ...costs, [units]: first.current[units] };
        onChange((one, schedule) => withQuantityGiven(schedule, withSettings(one, before), part, quantity));
      }}
    />
  );
}
