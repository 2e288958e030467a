import type { KeyboardEvent } from 'react';
import { clamp } from '../../basics/numbers';
import { classNames } from '../class-names';
import { useDrag } from '../drag';

interface SplitterProps {
  /** Names what it sizes, for assistive technology. */
  label: string;
  /** On which side of it the pane lies whose size it sets. */
  pane: 'left' | 'below';
  size: number;
  least: number;
  /** The room that the pane must leave in the window. */
  spare: number;
  onChange: (size: number) => void;
  className: string;
}

/** One press of an arrow key, in pixels. */
const keyStep = 16;

/** The edge of a pane, which is dragged or moved with the arrow keys. */
export function Splitter({ label, pane, size, least, spare, onChange, className }: SplitterProps) {
  const startDrag = useDrag();
  const isUpright = pane === 'left';
  const moveBy = (pixels: number) => {
    const most = Math.max(least, (isUpright ? window.innerWidth : window.innerHeight) - spare);
    // A size that was chosen in a larger window is not what the pane has now.
    onChange(clamp(Math.round(Math.min(size, most) + (isUpright ? pixels : -pixels)), least, most));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const way = (isUpright ? ['ArrowLeft', 'ArrowRight'] : ['ArrowUp', 'ArrowDown']).indexOf(event.key);
    if (way < 0) return;
    event.preventDefault();
    event.stopPropagation();
    moveBy(way === 0 ? -keyStep : keyStep);
  };
  return (
    <hr
      className={classNames('splitter', className)}
      title="Drag to resize"
      aria-label={label}
      aria-orientation={isUpright ? 'vertical' : 'horizontal'}
      aria-valuenow={size}
      tabIndex={0}
      onKeyDown={onKeyDown}
      // The focus stays with the work.
      onMouseDown={(event) => event.preventDefault()}
      onPointerDown={(event) => {
        let hasMoved = false;
        startDrag(event, {
          cursor: isUpright ? 'col-resize' : 'row-resize',
          onMove: ({ dx, dy }) => {
            hasMoved = true;
            moveBy(isUpright ? dx : dy);
          },
          onCancel: () => hasMoved && onChange(size),
        });
      }}
    />
  );
}
