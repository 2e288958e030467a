/*
 * Offers the two sort directions as a list and hands the choice back as a flag.
 */
import { Select } from '../ui/controls/choices';

interface SortOrderSelectProps {
  title?: string | undefined;
  /**
   * Undefined counts as ascending.
   */
  desc: boolean | undefined;
  onChange: (order: { desc: boolean }) => void;
}

/** Whether something is sorted upwards or downwards. */
export function SortOrderSelect({ title, desc = false, onChange }: SortOrderSelectProps) {
  return (
    <Select
      title={title}
      value={desc ? 'desc' : 'asc'}
      options={orders}
      onChange={(order) => onChange({ desc: order === 'desc' })}
    />
  );
}

/**
 * The first of each pair is the value that the choice is compared by.
 */
const orders = [
  ['asc', 'Ascending'],
  ['desc', 'Descending'],
] as const;
