import type { Settings } from '../../basics/unchanged';
import type { Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';

/** What a tab of the inspector edits, or a part of such a tab. */
export interface WidgetTabProps {
  widget: Widget;
  /** The widget's project, whatever the slicers have chosen; null while there is none. */
  schedule: Schedule | null;
  /** Takes new settings of the widget. Undefined removes one, so that its default holds again. */
  onChange: (settings: Settings<Widget>) => void;
}
