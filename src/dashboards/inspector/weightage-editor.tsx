import type { WidgetTabProps } from './tab-props';

/** The weight of each group in per cent, in place of the weights of its activities. */
export function WeightageEditor(_props: WidgetTabProps) {
  return null;
}
