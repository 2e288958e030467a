import { ChevronDown } from 'lucide-react';
import { type KeyboardEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { remembered } from '../../basics/remembered';
import { useLayer } from '../layers';
import { useDismissal } from '../menus/menu-list';
import './chooser.css';
import { TextInput } from './fields';
import { ListBox, type ListEntry, placeAfterKey } from './list-box';

interface ChooserProps {
  /** Its name. */
  label: string;
  /** The id of the chosen entry. */
  value: string;
  /** What is shown of it. */
  text: string;
  /** All that can be chosen, asked for when the list drops down. */
  entries: () => readonly ListEntry[];
  onChange: (id: string) => void;
  /** Its tooltip, where that is not the chosen entry. */
  title?: string;
  disabled?: boolean;
}

/** One of thousands: a list that drops down with a field that searches it. */
export function Chooser({ label, text, title = text, disabled, ...list }: ChooserProps) {
  const button = useRef<HTMLButtonElement>(null);
  const [search, setSearch] = useState<string | null>(null);
  return (
    <>
      <button
        ref={button}
        type="button"
        className="chooser"
        title={title}
        aria-label={`${label}: ${text}`}
        aria-haspopup="listbox"
        aria-expanded={search !== null}
        aria-disabled={disabled}
        onClick={() => disabled || setSearch('')}
        onKeyDown={(event) => {
          const isTyping = /^[^\s]$/u.test(event.key) && !event.ctrlKey && !event.metaKey && !event.altKey;
          if (disabled || (!isTyping && event.key !== 'ArrowDown')) return;
          event.preventDefault();
          event.stopPropagation();
          setSearch(isTyping ? event.key : '');
        }}
      >
        <span>{text}</span>
        <ChevronDown size={14} aria-hidden />
      </button>
      {search !== null && (
        <DroppedList {...list} label={label} begin={search} button={button.current!} onDone={() => setSearch(null)} />
      )}
    </>
  );
}

interface DroppedListProps extends Omit<ChooserProps, 'text' | 'title' | 'disabled'> {
  /** The first letter of what is searched for. */
  begin: string;
  button: HTMLElement;
  onDone: () => void;
}

function DroppedList({ label, value, entries, onChange, begin, button, onDone }: DroppedListProps) {
  const box = useRef<HTMLDivElement>(null);
  const [all] = useState(entries);
  const [search, setSearch] = useState(begin);
  const [moved, setMoved] = useState<string | null>(null);
  const found = useMemo(() => matches(all, search), [all, search]);
  const current = moved ?? likeliest(found, search, value);
  useLayer(box, searchField);
  useDismissal(true, '.chooser-list', onDone);
  useLayoutEffect(() => placeAt(box.current!, button), [button]);

  const choose = (id: string | undefined) => {
    onDone();
    if (id !== undefined && id !== value) onChange(id);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // The list has its own keys once it was clicked.
    if (event.defaultPrevented) return;
    const isMove = /^(Arrow|Page)(Up|Down)$/.test(event.key);
    const place = found.findIndex(({ id }) => id === current);
    const next = isMove ? placeAfterKey(event.key, place, found.length) : undefined;
    if (next !== undefined) setMoved(found[next].id);
    else if (event.key === 'Enter') choose(current);
    else if (event.key === 'Escape' || event.key === 'Tab') onDone();
    else return;
    event.preventDefault();
    event.stopPropagation();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the field and the list share their keys
    <div ref={box} className="chooser-list" onKeyDown={onKeyDown}>
      <TextInput
        title={`Search ${label}`}
        placeholder="Search"
        value={search}
        onChange={(typed) => {
          setSearch(typed);
          setMoved(null);
        }}
      />
      <ListBox
        label={label}
        entries={found}
        current={current ?? null}
        onCurrent={setMoved}
        onChoose={choose}
        isDropped
        empty="Nothing has this in its name."
      />
    </div>
  );
}

const searchedLabels = remembered((entries: readonly ListEntry[]) => entries.map(({ label }) => label.toLowerCase()));

function matches(entries: readonly ListEntry[], typed: string): readonly ListEntry[] {
  const wanted = typed.trim().toLowerCase();
  const labels = searchedLabels(entries);
  return wanted === '' ? entries : entries.filter((_, place) => labels[place].includes(wanted));
}

/** What is meant so far: the chosen entry until something is typed, then one that begins with it. */
function likeliest(found: readonly ListEntry[], typed: string, value: string): string | undefined {
  const wanted = typed.trim().toLowerCase();
  if (wanted === '') return value;
  return (found.find(({ label }) => label.toLowerCase().startsWith(wanted)) ?? found.at(0))?.id;
}

function searchField(box: HTMLElement): HTMLElement | null {
  return box.querySelector('input');
}

/** Below its button, or above it where there is more room. */
function placeAt({ style, offsetHeight, offsetWidth }: HTMLElement, button: HTMLElement): void {
  const { left, top, bottom, width } = button.getBoundingClientRect();
  const fitsBelow = bottom + offsetHeight + margin <= window.innerHeight || top < window.innerHeight - bottom;
  style.minWidth = `${width}px`;
  style.left = `${Math.max(margin, Math.min(left, window.innerWidth - Math.max(width, offsetWidth) - margin))}px`;
  style.top = `${fitsBelow ? bottom + 2 : Math.max(margin, top - 2 - offsetHeight)}px`;
}

/** It stays this far inside the window. */
const margin = 4;
