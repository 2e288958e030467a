import type { WidgetTabProps } from './tab-props';

export function DataTab(_props: WidgetTabProps) {
  return null;
}
