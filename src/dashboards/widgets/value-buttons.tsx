import { type ReactNode, useDeferredValue, useMemo, useRef, useState } from 'react';
import { counted } from '../../basics/texts';
import { useRowKeys } from '../../ui/rows/use-row-keys';
import { useRowWindow } from '../../ui/rows/use-row-window';
import './slicer.css';
import { SearchInput } from '../../ui/controls/search-input';

/** More buttons than these are a list with a field to find them, and only those in view are drawn. */
const mostButtons = 300;

export function isLongList(values: readonly string[]): boolean {
  return values.length > mostButtons;
}

interface ValueButtonsProps extends Choice {
  values: readonly string[];
  /** Stands in their place while there are none. */
  empty: ReactNode;
}

/** A button for each value that can be chosen. They stand in an element of the class "slicer-frame". */
export function ValueButtons({ values, empty, ...choice }: ValueButtonsProps) {
  if (isLongList(values)) return <LongList values={values} {...choice} />;
  return (
    <div className="slicer">
      {values.map((value) => (
        <ValueButton key={value} value={value} {...choice} />
      ))}
      {values.length === 0 && <p className="muted">{empty}</p>}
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
  const { handlers } = useRowKeys({ box: frame, count: found.length, reveal });
  return (
    <>
      <SearchInput
        aria-label="Find a value"
        placeholder={`Find among ${counted(values.length, 'value')}`}
        value={text}
        onChange={setText}
      />
      <div ref={frame} className="slicer">
        <div {...handlers} style={{ paddingBlock: `${above}px ${below}px` }}>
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
      data-i={place}
      className={isChosen ? 'on' : undefined}
      aria-pressed={isChosen}
      title={value}
      disabled={!onToggle}
      onClick={() => onToggle?.(value)}
    >
      {value}
    </button>
  );
}
