import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import './banner.css';
import type { FreeWidgetProps } from './widget-props';

/** A heading across the page, over the cards that follow. */
export function BannerWidget({ widget: { title }, schedule }: FreeWidgetProps) {
  return <h2 className="banner-title">{fillPlaceholders(title, schedule)}</h2>;
}
