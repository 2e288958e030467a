import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import './text-note.css';
import type { FreeWidgetProps } from './widget-props';

export function TextWidget({ widget: { text = '' }, schedule }: FreeWidgetProps) {
  return <p className="text-note">{fillPlaceholders(text, schedule)}</p>;
}
