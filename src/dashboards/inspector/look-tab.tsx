import type { WidgetTabProps } from './tab-props';

export function LookTab(_props: WidgetTabProps) {
  return null;
}
