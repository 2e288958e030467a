import { Copy, GripVertical } from 'lucide-react';
import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import {
  resizedBy,
  shownSize,
  type WidgetSize,
  withWidgetMoved,
  withWidgetSize,
} from '../../core/reports/dashboard/arrangement';
import type { Widget } from '../../core/reports/widget';
import { IconButton } from '../../ui/controls/icon-button';
import { RemovalButton } from '../../ui/controls/removal-button';
import { useDrag } from '../../ui/drag';
import { changeDashboard, copyWidget, removeWidget } from '../state/edit-dashboard';
import { selectWidget } from '../state/reports-store';
import './card-editing.css';

/** Stands before the title. The whole title bar can be dragged; with the keyboard, the arrows move the card in the order. */
export function CardGrip({ id }: { id: string }) {
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const steps = arrowSteps(event);
    if (!steps) return;
    changeDashboard((shown) => withWidgetMoved(shown, id, steps.right + steps.down));
    event.currentTarget.scrollIntoView({ block: 'nearest' });
  };
  return (
    <button type="button" className="card-grip" title="Drag to move" aria-label="Drag to move" onKeyDown={onKeyDown}>
      <GripVertical size={14} aria-hidden />
    </button>
  );
}

/** Stand after the title, with the size that the card has or is being given. */
export function CardTools({ id, size }: { id: string; size: WidgetSize }) {
  const { w, h } = shownSize(size);
  return (
    <span className="card-tools">
      <span className="card-size" title="Width × height">
        {w}×{h}
      </span>
      <IconButton icon={Copy} title="Duplicate" onClick={() => copyWidget(id)} />
      <RemovalButton title="Remove" onRemove={() => removeWidget(id)} />
    </span>
  );
}

/**
 * The size that a card is being given by a drag of its corner, and the function that starts one. The dashboard changes
 * only once, when the corner is let go.
 */
export function useResize(widget: Widget) {
  const [preview, setPreview] = useState<WidgetSize | null>(null);
  const follow = useDrag();
  const startResize = (press: PointerEvent<HTMLElement>) => {
    press.preventDefault();
    press.stopPropagation();
    const pitch = gridPitch(press.currentTarget.closest('.widget')!);
    const sizeAt = ({ dx, dy }: { dx: number; dy: number }) => resizedBy(widget, dx / pitch.column, dy / pitch.track);
    follow(press, {
      cursor: 'nwse-resize',
      onMove: (step) => setPreview(sizeAt(step)),
      onDrop: (step) => {
        setPreview(null);
        selectWidget(widget.id);
        resize(widget, sizeAt(step));
      },
      onCancel: () => setPreview(null),
    });
  };
  return [preview, startResize] as const;
}

function resize({ id }: Widget, size: WidgetSize): void {
  changeDashboard((shown) => withWidgetSize(shown, id, size));
}

interface ResizeHandleProps {
  widget: Widget;
  onPress: (press: PointerEvent<HTMLElement>) => void;
}

/** The corner that makes a card larger and smaller, by a drag or with the arrow keys. */
export function ResizeHandle({ widget, onPress }: ResizeHandleProps) {
  const onKeyDown = (event: KeyboardEvent) => {
    const steps = arrowSteps(event);
    if (steps) resize(widget, resizedBy(widget, steps.right, steps.down));
  };
  return (
    <button
      type="button"
      className="card-corner"
      title="Drag to resize"
      aria-label="Drag to resize"
      onPointerDown={onPress}
      onKeyDown={onKeyDown}
    />
  );
}

/** Where an arrow key points; it then does nothing else. */
function arrowSteps(event: KeyboardEvent): { right: number; down: number } | null {
  const [right, down] =
    { ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, -1], ArrowDown: [0, 1] }[event.key] ?? [];
  if (right === undefined || down === undefined) return null;
  event.preventDefault();
  event.stopPropagation();
  return { right, down };
}

/** From the start of one column or track to that of the next, in pixels. */
function gridPitch(card: Element): { column: number; track: number } {
  const grid = card.parentElement!;
  const look = getComputedStyle(grid);
  const gap = Number.parseFloat(look.columnGap);
  // In a narrow window every card is as wide as the page, and only its height can be drawn.
  const isStacked = getComputedStyle(card).gridColumnEnd === '-1';
  return {
    column: isStacked ? Number.POSITIVE_INFINITY : (grid.clientWidth + gap) / 12,
    track: Number.parseFloat(look.getPropertyValue('--track')) + gap,
  };
}
