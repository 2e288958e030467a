import type { WidgetTabProps } from './tab-props';

/** The columns of a table of activities, and by which of them it is sorted at first. */
export function TableColumnsEditor(_props: WidgetTabProps) {
  return null;
}
