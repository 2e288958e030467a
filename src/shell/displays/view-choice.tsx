/*
 * Draws the views as a radio group and reports the picked one through `onChange`; the choice
 * itself is held by the caller and comes back as `view`. Only the chosen button can be reached
 * with Tab, and the arrows move focus and choice together.
 */
import { type KeyboardEvent, useRef } from 'react';
import { type DisplayViewId, displayViews } from '../../state/display-views';

interface ViewChoiceProps {
  view: DisplayViewId;
  onChange: (view: DisplayViewId) => void;
  /** Called on Enter. */
  onOpen: () => void;
}

/** One of all views that a display window can show. The arrows move through them in both directions. */
export function ViewChoice({ view, onChange, onOpen }: ViewChoiceProps) {
  const group = useRef<HTMLDivElement>(null);
  const move = (event: KeyboardEvent) => {
    const buttons = [...group.current!.querySelectorAll('button')];
    const place = buttons.indexOf(event.target as HTMLButtonElement);
    // The columns are counted from what is drawn, as the buttons level with the first. With three
    // in a row, ArrowDown at place 1 goes to place 4.
    const columns = buttons.filter(({ offsetTop }) => offsetTop === buttons[0].offsetTop).length;
    const steps: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns };
    if (event.key === 'Enter') {
      event.preventDefault();
      // A held Enter opens only once.
      if (!event.repeat) onOpen();
    } else if (event.key in steps) {
      event.preventDefault();
      const next = place + steps[event.key];
      // Beyond either end nothing happens, while ArrowRight at the end of a row goes on to the
      // next row.
      if (!buttons[next]) return;
      buttons[next].focus();
      onChange(displayViews[next].id);
    }
  };
  return (
    <div ref={group} className="display-views" role="radiogroup" aria-label="View" onKeyDown={move}>
      {displayViews.map(({ id, label, hint }) => (
        // biome-ignore lint/a11y/useSemanticElements: the arrows of a native group know no rows
        <button
          key={id}
          type="button"
          role="radio"
          className={id === view ? 'on' : undefined}
          aria-label={label}
          title={hint}
          aria-checked={id === view}
          tabIndex={id === view ? 0 : -1}
          data-autofocus={id === view || undefined}
          onClick={() => onChange(id)}
        >
          <b>{label}</b>
          <span>{hint}</span>
        </button>
      ))}
    </div>
  );
}
