import { type MouseEvent, memo, type PointerEvent } from 'react';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { CardBorder, Slice, Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import { classNames } from '../../ui/class-names';
import { ErrorBoundary } from '../../ui/error-boundary';
import { chooseSlices } from '../state/edit-dashboard';
import { openWizard, selectWidget } from '../state/reports-store';
import { CardGrip, CardTools, ResizeHandle, useResize } from './card-editing';
import { WidgetBody } from './widget-body';
import { WidgetFrame } from './widget-frame';

interface CardProps {
  widget: Widget;
  pageBorder: CardBorder | undefined;
  schedule: Schedule | null;
  /** Stands above its content. */
  note: string;
  isLoading: boolean;
  portfolio: readonly PortfolioRow[] | null;
  slices: readonly Slice[];
  /** Why there is nothing to show, and whether "Setup" can change that. */
  missing: string | null;
  isForSetup: boolean;
  /** It can be moved, resized, copied and removed. */
  isEditing: boolean;
  startMove: (press: PointerEvent, id: string) => void;
  /** "selected", "dragging" or "drop-target", or several of them. */
  marks: string;
}

/** A card of the canvas. It is drawn anew only when something of its own has changed, its content even less often. */
export const Card = memo(function Card(props: CardProps) {
  const { widget, pageBorder, schedule, note, isLoading, portfolio, slices, isEditing, startMove, marks } = props;
  const { missing, isForSetup } = props;
  const { id } = widget;
  const [preview, startResize] = useResize(widget);
  const sized = preview ? { ...widget, ...preview } : widget;
  // While cards are arranged, a choice is stored for everybody, so that filter buttons alone make one.
  const maySlice = !isEditing || widget.kind === 'slicer';
  const editing = isEditing && {
    header: <CardGrip id={id} />,
    tools: <CardTools id={id} size={sized} />,
    corner: <ResizeHandle widget={widget} onPress={startResize} />,
    onClick: (event: MouseEvent<HTMLElement>) => {
      if (!isOn(event, '.card-tools button')) selectWidget(id);
    },
    onPointerDown: (press: PointerEvent<HTMLElement>) => {
      if (!isOn(press, '.widget-body, .card-corner, .card-tools button')) startMove(press, id);
    },
  };
  return (
    <WidgetFrame
      widget={sized}
      pageBorder={pageBorder}
      schedule={schedule}
      note={note}
      className={classNames(isEditing && 'editable', preview && 'resizing', marks)}
      data-widget={id}
      {...editing}
    >
      <ErrorBoundary source={[widget, schedule, portfolio, slices]} failure={cardFailure}>
        <WidgetBody
          widget={widget}
          schedule={schedule}
          missing={missing}
          onSetup={isForSetup ? openSetup : undefined}
          isLoading={isLoading}
          portfolio={portfolio}
          slices={slices}
          onSlices={maySlice ? chooseSlices : undefined}
        />
      </ErrorBoundary>
    </WidgetFrame>
  );
});

function openSetup() {
  openWizard('baseline');
}

function cardFailure({ message }: Error) {
  return (
    <p className="muted" role="alert">
      This card could not be drawn. ({message})
    </p>
  );
}

/** Whether an event comes from a part of the card, or from a panel that the card opened outside itself. */
function isOn({ target, currentTarget }: MouseEvent<HTMLElement>, parts: string): boolean {
  const element = target as Element;
  return !currentTarget.contains(element) || element.closest(parts) !== null;
}
