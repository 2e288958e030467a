import type { CSSProperties, HTMLAttributes, ReactNode } from 'react';
import { clampWidgetWidth, widgetRows } from '../../core/reports/dashboard/dashboard';
import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import { isDarkColor } from '../../core/reports/dashboard/page-colors';
import type { CardBorder, Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import { classNames } from '../../ui/class-names';
import './widget-frame.css';

interface WidgetFrameProps extends Omit<HTMLAttributes<HTMLElement>, 'title'> {
  widget: Widget;
  /** The border of cards that name none. */
  pageBorder: CardBorder | undefined;
  /** Fills the placeholders of the title. */
  schedule: Schedule | null;
  /** Stands above the content. */
  note: string;
  /** Stands before the title. */
  header?: ReactNode;
  /** Stand after the title. */
  tools?: ReactNode;
  /** Stands in the lower right corner. */
  corner?: ReactNode;
  children: ReactNode;
}

/** A card: its place on the grid, its look and its title. What is not named here goes to its element. */
export function WidgetFrame(props: WidgetFrameProps) {
  const { widget, pageBorder, schedule, note, className, header, tools, corner, children, ...others } = props;
  const { kind, style = {} } = widget;
  const title = fillPlaceholders(widget.title, schedule);
  const hasTitle = title !== '' && !style.hideTitle && kind !== 'banner';
  return (
    <section
      {...others}
      aria-label={title}
      className={classNames(
        'widget',
        `kind-${kind}`,
        `border-${style.border ?? pageBorder ?? 'card'}`,
        `head-${style.header ?? 'plain'}`,
        groundClass(style.background),
        className,
      )}
      style={
        {
          '--widget-columns': clampWidgetWidth(widget.w),
          '--widget-rows': kind === 'banner' ? 1 : widgetRows(widget.h),
          '--widget-scale': style.fontScale,
          '--own-accent': style.accent,
          '--own-background': style.background,
          textAlign: style.align,
        } as CSSProperties
      }
    >
      {(hasTitle || tools) && (
        <header className={classNames('widget-head', !hasTitle && 'floating')}>
          {header}
          {hasTitle && <h3 title={title}>{title}</h3>}
          {tools}
        </header>
      )}
      {note && <small className="muted">{note}</small>}
      <div className="widget-body">{children}</div>
      {corner}
    </section>
  );
}

/** Brings what can be read on a card with a background of its own. */
function groundClass(background: string | undefined): string | undefined {
  return background && (isDarkColor(background) ? 'ground-dark' : 'ground-light');
}
