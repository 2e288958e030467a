/*
 * Draws the scrolling area of the chart in layers: non-working bands, the status date line and the
 * link lines first, then one row for each position from first up to end, and last the date label
 * of a running drag. The same body serves screen and paper, and a null startBarDrag selects the
 * printed rows. While a bar is dragged this component draws again and again, so its costly
 * children are memoized and get props that stay equal meanwhile.
 */
import { type MouseEvent, memo } from 'react';
import type { Time } from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { defaultCalendar } from '../../core/schedule/lookups';
import { statusDateOf } from '../../core/schedule/own-project';
import { formatWeekdayDateOrNA } from '../../core/tasks/texts/date-text';
import type { BarDrag, StartBarDrag } from '../../panes/gantt/bar-drag';
import { offsetOf, type Stretch, type Timescale } from '../../panes/gantt/timescale';
import { classNames } from '../../ui/class-names';
import { focusSheet } from '../frame/focus-sheet';
import { positionTop, type SheetView, sheetRowHeight } from '../sheet/sheet-view';
import { draggedDate, draggedDay } from './bar-drop';
import type { ChartLook } from './chart-look';
import { ChartRow, PrintedChartRow } from './chart-rows';
import { LinkLayer } from './link-layer';
import { linkLines } from './link-lines';
import { nonWorkingBands } from './msp-timescale';

interface ChartBodyProps {
  view: SheetView;
  look: ChartLook;
  inView: Stretch;
  /** Null on paper, where nothing is selected or moved. */
  startBarDrag: StartBarDrag | null;
  drag?: BarDrag | null;
}

/** The drawn positions with their bars, over all that runs through them. */
export function ChartBody({ view, look, inView, startBarDrag, drag = null }: ChartBodyProps) {
  const { rows, count, first, end, context } = view;
  const { scale, format } = look;
  // A project without calendars gets no bands, as the default calendar is looked up only when
  // there is one.
  const { calendars } = context.s;
  const statusDate = statusDateOf(context.s);
  const showMenu = (event: MouseEvent<HTMLElement>) => {
    const { top } = event.currentTarget.getBoundingClientRect();
    // The body begins at position 0 and its measured top moves along with scrolling, so the
    // distance from that top divided by the row height gives the position without adding any
    // scroll offset.
    look.actions.showMenu(event, Math.floor((event.clientY - top) / sheetRowHeight));
  };
  // Runs up to end but not including it: first 5 and end 8 give 5, 6 and 7.
  const positions = Array.from({ length: end - first }, (_, index) => first + index);
  return (
    <div
      className={classNames('msp-chart-body', format.gridlines && 'gridlines')}
      style={{ width: scale.width, height: positionTop(count) }}
      // The sheet beside it says the same in words.
      aria-hidden
      onMouseDown={keepKeysInSheet}
      onContextMenu={showMenu}
    >
      {calendars.length > 0 && <NonWorkingDays calendar={defaultCalendar(context.s)} scale={scale} inView={inView} />}
      {statusDate !== null && <StatusDateLine scale={scale} date={statusDate} />}
      {format.linkLines && (
        <LinkLines
          rows={rows}
          context={context}
          first={Math.floor(first / linkRows) * linkRows}
          end={Math.ceil(end / linkRows) * linkRows}
          scale={scale}
          inView={inView}
          marksCritical={format.criticalTasks}
        />
      )}
      {positions.map((position) => {
        const row = rows.at(position);
        // Positions past the last row have no row to take a key from, so they are counted from the
        // end of the rows: with 10 rows, position 12 is "blank 2".
        const key = row?.key ?? `blank ${position - rows.length}`;
        const props = { row, position, look };
        if (!startBarDrag) return <PrintedChartRow key={key} {...props} />;
        // Only the row whose task is dragged gets the drag. The others keep receiving null, so
        // their memo holds while the pointer moves.
        const ownDrag = row?.a?.id === drag?.activityId ? drag : null;
        return <ChartRow key={key} {...props} startBarDrag={startBarDrag} drag={ownDrag} />;
      })}
      {drag && <DraggedDate drag={drag} scale={scale} />}
    </div>
  );
}

/** The sheet goes on to have the keys when the chart is pressed. What is being typed there is taken by that. */
function keepKeysInSheet(event: MouseEvent): void {
  // Other buttons pass, so a right press does not move the focus. For the main button, preventing
  // the default stops the browser from focusing the chart, and the sheet is then focused
  // explicitly.
  if (event.button !== 0) return;
  event.preventDefault();
  focusSheet();
}

/** Says beside the pointer which date letting go would give. */
function DraggedDate({ drag, scale }: { drag: BarDrag; scale: Timescale }) {
  // Worked out by the same function that the drop uses, so the label and the date written agree.
  // Without a start there is nothing to show.
  const day = draggedDay(drag);
  if (day === null) return null;
  return (
    <div className="msp-dragged-date" style={{ left: Math.min(drag.at.x, scale.width - 120), top: drag.at.y }}>
      {`${draggedDate(drag) === 'start' ? 'Start' : 'Finish'}: ${formatWeekdayDateOrNA(day)}`}
    </div>
  );
}

interface RunningProps {
  scale: Timescale;
  inView: Stretch;
}

const NonWorkingDays = memo(function NonWorkingDays(props: RunningProps & { calendar: WorkCalendar }) {
  const { calendar, scale, inView } = props;
  return nonWorkingBands(calendar, scale, inView).map((band) => (
    <div key={band.left} className="msp-non-working" style={band} />
  ));
});

function StatusDateLine({ scale, date }: { scale: Timescale; date: Time }) {
  const left = Math.round(offsetOf(scale, date));
  return <div className="msp-status-date" style={{ left }} title={`Status date ${formatWeekdayDateOrNA(date)}`} />;
}

/** The lines between tasks are drawn for so many rows at a time, so that most scrolling draws none anew. */
const linkRows = 32;

interface LinkLinesProps extends RunningProps, Omit<SheetView, 'actions' | 'count'> {
  marksCritical: boolean;
}

/**
 * The memo pays off because the caller rounds first and end outwards to multiples of linkRows:
 * rows 40 to 70 ask for 32 to 96, and so do rows 45 to 75, so scrolling between them changes no
 * prop.
 */
const LinkLines = memo(function LinkLines({ scale, inView, marksCritical, ...view }: LinkLinesProps) {
  const area = { ...inView, top: positionTop(view.first), height: positionTop(view.end - view.first) };
  return <LinkLayer className="msp-links" area={area} links={linkLines(view, scale, area, marksCritical)} />;
});
