import type { WidgetTabProps } from './tab-props';

export function FilterTab(_props: WidgetTabProps) {
  return null;
}
