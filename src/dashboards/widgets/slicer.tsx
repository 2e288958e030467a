import { useDeferredValue, useMemo, useRef, useState } from 'react';
import { counted } from '../../basics/texts';
import { dimensionValues } from '../../core/reports/progress/dimensions';
import { chosenValues, toggleSliceValue, withChosenValues } from '../../core/reports/progress/slices';
import { classNames } from '../../ui/class-names';
import { useRowKeys } from '../../ui/rows/use-row-keys';
import { useRowWindow } from '../../ui/rows/use-row-window';
import { usePrinting } from '../../ui/use-printing';
import './slicer.css';
import type { WidgetProps } from './widget-props';

/** More buttons than these are a list with a field to find them, and only those in view are drawn. */
const mostButtons = 300;

/** A button for each value of a dimension, which the other cards are then restricted to. */
export function SlicerWidget({ widget, schedule, slices, onSlices }: WidgetProps) {
  const { dimension = 'wbs1', slicerStyle } = widget;
  const chosen = chosenValues(slices, dimension);
  const all = dimensionValues(schedule, dimension);
  const isPrinting = usePrinting();
  // A list of thousands would fill pages.
  const values = isPrinting && all.length > mostButtons ? chosen : all;
  const isLong = values.length > mostButtons;
  const choice: Choice = {
    chosen: new Set(chosen),
    onToggle: onSlices && ((value) => onSlices(toggleSliceValue(slices, dimension, value))),
  };
  return (
    <div className={classNames('slicer-frame', (isLong || slicerStyle === 'list') && 'list set-height')}>
      {isLong ? (
        <LongList values={values} {...choice} />
      ) : (
        <div className="slicer">
          {values.map((value) => (
            <ValueButton key={value} value={value} {...choice} />
          ))}
          {values.length === 0 && (
            <p className="muted">{all.length > 0 ? 'All values' : 'No values to choose from.'}</p>
          )}
        </div>
      )}
      {onSlices && chosen.length > 0 && (
        <button type="button" className="link" onClick={() => onSlices(withChosenValues(slices, dimension, []))}>
          clear
        </button>
      )}
    </div>
  );
}

interface Choice {
  chosen: ReadonlySet<string>;
  /** Absent on paper, where the buttons only show what is chosen. */
  onToggle?: ((value: string) => void) | undefined;
}

function LongList({ values, ...choice }: Choice & { values: readonly string[] }) {
  const frame = useRef<HTMLDivElement>(null);
  const [text, setText] = useState('');
  const wanted = useDeferredValue(text.trim().toLowerCase());
  const found = useMemo(
    () => (wanted === '' ? values : values.filter((value) => value.toLowerCase().includes(wanted))),
    [values, wanted],
  );
  const { first, end, above, below, reveal } = useRowWindow(frame, found.length, 'button');
  const keys = useRowKeys<HTMLDivElement>({ count: found.length, reveal });
  return (
    <>
      <input
        type="search"
        aria-label="Find a value"
        placeholder={`Find among ${counted(values.length, 'value')}`}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <div ref={frame} className="slicer">
        <div {...keys} style={{ paddingBlock: `${above}px ${below}px` }}>
          {found.slice(first, end).map((value, index) => (
            <ValueButton key={value} value={value} place={first + index} {...choice} />
          ))}
        </div>
        {found.length === 0 && <p className="muted">No value holds this text.</p>}
      </div>
    </>
  );
}

function ValueButton({ value, place, chosen, onToggle }: Choice & { value: string; place?: number }) {
  const isChosen = chosen.has(value);
  return (
    <button
      type="button"
      data-place={place}
      className={isChosen ? 'on' : undefined}
      aria-pressed={isChosen}
      title={value}
      disabled={!onToggle}
      onClick={(event) => {
        // While the dashboard is customised, a click on the card selects it.
        event.stopPropagation();
        onToggle?.(value);
      }}
    >
      {value}
    </button>
  );
}
