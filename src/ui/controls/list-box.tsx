import { ChevronDown, ChevronRight } from 'lucide-react';
import { type KeyboardEvent, useEffect, useEffectEvent, useId, useRef } from 'react';
import { clamp } from '../../basics/numbers';
import { classNames } from '../class-names';
import { rowStepsOfKey } from '../keys';
import { useRowWindow } from '../rows/use-row-window';
import './list-box.css';

export interface ListEntry {
  id: string;
  label: string;
  /** A few muted words at its end, such as how often it is used. */
  hint?: string;
  /** Makes it the heading of the entries that follow, which are left out of the list while it is shut. */
  isOpen?: boolean;
}

interface ListBoxProps {
  /** Names it for assistive technology. */
  label: string;
  entries: readonly ListEntry[];
  /** The id of the highlighted entry. */
  current: string | null;
  onCurrent: (id: string) => void;
  /** Called on Enter and on a double click. */
  onChoose?: (id: string) => void;
  /** In a list that drops down, one click chooses. */
  isDropped?: boolean;
  /** Opens or shuts a heading. */
  onToggle?: (id: string) => void;
  /** Stands in the place of the entries while there are none. */
  empty?: string;
}

const pageLength = 10;
/** Of a longer list, only the entries in view are drawn. */
const mostDrawn = 200;

/** A list with one highlighted entry, as high as its place. It is one stop for Tab; the arrows move within it. */
export function ListBox(props: ListBoxProps) {
  const { label, entries, current, onCurrent, onChoose, isDropped, onToggle, empty } = props;
  const name = useId();
  const list = useRef<HTMLDivElement>(null);
  const place = entries.findIndex(({ id }) => id === current);
  const { first, end, above, below, reveal } = useRowWindow(
    entries.length > mostDrawn ? list : null,
    entries.length,
    ':scope > div',
  );
  // When the highlighted entry has left the list, the arrows go on from where it was.
  const lastPlace = useRef(0);
  const show = useEffectEvent(() => {
    lastPlace.current = place;
    if (entries.length > mostDrawn) reveal(place);
    else list.current!.children[place].scrollIntoView({ block: 'nearest' });
  });
  useEffect(() => {
    if (place >= 0) show();
  }, [place]);

  const onKeyDown = (event: KeyboardEvent) => {
    const entry: ListEntry | undefined = entries[place];
    const next = placeAfterKey(event.key, entry ? place : lastPlace.current - 0.5, entries.length);
    const togglingKeys = ['Enter', ' ', entry?.isOpen ? 'ArrowLeft' : 'ArrowRight'];
    if (next !== undefined) onCurrent(entries[next].id);
    else if (entry?.isOpen !== undefined && togglingKeys.includes(event.key)) onToggle?.(entry.id);
    else if (entry && event.key === 'Enter' && onChoose) onChoose(entry.id);
    else return;
    event.preventDefault();
  };

  const isTree = entries.some(({ isOpen }) => isOpen !== undefined);
  const listRole = {
    role: isTree ? 'tree' : 'listbox',
    tabIndex: 0,
    'aria-label': label,
    'aria-activedescendant': place < 0 ? undefined : `${name}-${place}`,
    onKeyDown,
  };
  return (
    <div ref={list} className="list-box" {...listRole}>
      {above > 0 && <div aria-hidden style={{ height: above }} />}
      {entries.slice(first, end).map(({ id, label, hint, isOpen }, drawnPlace) => {
        const index = first + drawnPlace;
        const isHeading = isOpen !== undefined;
        const Chevron = isOpen ? ChevronDown : ChevronRight;
        const entryRole = {
          role: isTree ? 'treeitem' : 'option',
          'aria-selected': index === place,
          'aria-expanded': isOpen,
          'aria-level': isTree ? (isHeading ? 1 : 2) : undefined,
          onMouseDown: () => {
            // A field that is taken when it is left still belongs to the entry that was current.
            list.current!.focus({ preventScroll: true });
            onCurrent(id);
          },
          ...(isHeading
            ? { onClick: () => onToggle?.(id) }
            : { [isDropped ? 'onClick' : 'onDoubleClick']: () => onChoose?.(id) }),
        };
        return (
          <div key={id} id={`${name}-${index}`} className={classNames(isHeading && 'heading')} {...entryRole}>
            {isHeading && <Chevron size={14} aria-hidden />}
            <span title={label}>{label}</span>
            {hint && <small className="muted">{hint}</small>}
          </div>
        );
      })}
      {below > 0 && <div aria-hidden style={{ height: below }} />}
      {entries.length === 0 && empty && (
        <p className="muted" {...emptyRole}>
          {empty}
        </p>
      )}
    </div>
  );
}

/** A list is read by its entries alone. */
const emptyRole = { role: 'option', 'aria-selected': false, 'aria-disabled': true };

/** Where a key moves the highlight. Without one, `from` lies between two entries. */
export function placeAfterKey(key: string, from: number, count: number): number | undefined {
  const steps = rowStepsOfKey(key, pageLength);
  if (!steps || count === 0) return undefined;
  return clamp(steps > 0 ? Math.floor(from + steps) : Math.ceil(from + steps), 0, count - 1);
}
