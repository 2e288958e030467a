import { useRef } from 'react';
import { roundTo } from '../basics/numbers';
import { type AssignmentPart, withQuantity } from '../core/cost/assignment-costs';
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
  const [units, cost] = [`${part}Qty`, `${part}Cost`] as const;
  return (
    <UnitsInput
      title={title}
      value={roundTo(assignment[units], 2)}
      onFocus={() => {
        first.current = assignment;
      }}
      onChange={(quantity) => {
        // The use of a resource goes from what is left to what is spent.
        const { remainingCost } = first.current;
        const before = { remainingCost, [units]: first.current[units], [cost]: first.current[cost] };
        onChange((one, schedule) => withQuantity(schedule, { ...one, ...before }, part, quantity));
      }}
    />
  );
}
