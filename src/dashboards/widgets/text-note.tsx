/*
 * Draws a note with its placeholders filled from the schedule, or a dash when printing text still
 * equal to the template's.
 */
import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import { textToReplace } from '../../core/reports/dashboard/templates/control-summary';
import { usePrinting } from '../../ui/use-printing';
import './text-note.css';
import type { FreeWidgetProps } from './widget-props';

export function TextWidget({ widget: { text = '' }, schedule }: FreeWidgetProps) {
  const isUnwritten = usePrinting() && text === textToReplace;
  return <p className="text-note">{isUnwritten ? '–' : fillPlaceholders(text, schedule)}</p>;
}
