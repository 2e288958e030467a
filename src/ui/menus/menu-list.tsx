import type { LucideIcon } from 'lucide-react';
import { type KeyboardEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { classNames } from '../class-names';
import { useLayer } from '../layers';
import './menus.css';

export type MenuItem = MenuEntry | 'sep';

export interface MenuEntry {
  label: string;
  onClick?: () => void;
  icon?: LucideIcon | undefined;
  checked?: boolean | undefined;
  /** The keys that do the same; only a label. */
  shortcut?: string | undefined;
  disabled?: boolean;
  /** It takes something away for good. */
  danger?: boolean;
  sub?: readonly MenuItem[];
}

export interface Point {
  x: number;
  y: number;
}

interface MenuListProps {
  label: string;
  items: readonly MenuItem[];
  /** Where its upper left corner is wanted, in the window. */
  at: Point;
  /** Where its right edge goes instead when it has no room there: a sub-menu must not cover the menu it belongs to. */
  orEndAt?: number;
  /** A list that hangs from a button scrolls when it is too long, and never moves up over the button. */
  isHanging?: boolean;
  /** Opened by a key, it starts on its first entry. */
  byKey?: boolean;
  className: string;
  /** Closes the whole menu; a chosen entry runs after that. */
  onDone: () => void;
  /** The Left and Right keys, where they have no sub-menu to open or close. */
  onSideways?: ((step: -1 | 1) => void) | undefined;
}

/** Menus stay this far inside the window. */
const margin = 4;

/** The open list of any menu, with its sub-menus. */
export function MenuList({
  label,
  items,
  at,
  orEndAt,
  isHanging,
  byKey,
  className,
  onDone,
  onSideways,
}: MenuListProps) {
  const list = useRef<HTMLDivElement>(null);
  const typed = useRef<Typed>({ text: '', at: 0 });
  const [sub, setSub] = useState<{ entry: MenuEntry; at: Point; orEndAt: number; byKey: boolean } | null>(null);
  useLayer(list, byKey ? firstEntry : undefined);
  useLayoutEffect(() => {
    const { style, dataset, scrollHeight, scrollWidth } = list.current!;
    const isTooLong = scrollHeight > window.innerHeight - margin - (isHanging ? at.y : margin);
    if (isTooLong && 2 * (scrollWidth + margin) < window.innerWidth) dataset.columns = '2';
    const { offsetWidth, offsetHeight } = list.current!;
    const inside = (wanted: number, room: number) => Math.max(margin, Math.min(wanted, room - margin));
    const top = isHanging ? at.y : inside(at.y, window.innerHeight - offsetHeight);
    const hasRoom = orEndAt === undefined || at.x + offsetWidth <= window.innerWidth - margin;
    style.left = `${inside(hasRoom ? at.x : orEndAt - offsetWidth, window.innerWidth - offsetWidth)}px`;
    style.top = `${top}px`;
    style.maxHeight = `${window.innerHeight - top - margin}px`;
  }, [at, orEndAt, isHanging]);

  const openSub = (entry: MenuEntry, row: HTMLElement, isByKey: boolean) => {
    const { left, right } = list.current!.getBoundingClientRect();
    const at = { x: right - margin, y: row.getBoundingClientRect().top };
    if (sub?.entry !== entry) setSub({ entry, at, orEndAt: left + margin, byKey: isByKey });
  };
  const choose = (entry: MenuEntry) => {
    // The focus is back in its place before the entry runs, which may then move it on.
    flushSync(onDone);
    entry.onClick?.();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const focused = event.target as HTMLElement;
    const entries = enabledEntries(list.current!);
    const next = entryAfterKey(entries, focused, event) ?? entryTyped(entries, focused, event, typed.current);
    if (next) next.focus();
    else if (event.key === 'ArrowRight' && focused.ariaHasPopup) focused.click();
    else if (event.key === 'ArrowRight' || event.key === 'ArrowLeft') onSideways?.(event.key === 'ArrowLeft' ? -1 : 1);
    else if (event.key === 'Escape' || event.key === 'Tab') onDone();
    // The help would open under the menu.
    else if (event.key !== '?') return;
    event.preventDefault();
    event.stopPropagation();
  };

  return (
    <>
      <div
        ref={list}
        className={classNames('menu-list', className)}
        role="menu"
        aria-label={label}
        tabIndex={-1}
        onKeyDown={onKeyDown}
      >
        {items.map((item, place) =>
          item === 'sep' ? (
            // biome-ignore lint/suspicious/noArrayIndexKey: separators have nothing else to tell them apart
            <hr key={place} />
          ) : (
            <div
              key={item.label}
              className="ctx-row"
              role="none"
              onPointerMove={({ currentTarget: row }) => {
                if (item.sub && sub?.entry === item) return;
                row.querySelector('button')?.focus({ preventScroll: true });
                if (item.sub && !item.disabled) openSub(item, row, false);
                else setSub(null);
              }}
            >
              <button
                type="button"
                role="menuitem"
                tabIndex={-1}
                className={item.danger ? 'bad' : undefined}
                disabled={item.disabled}
                aria-haspopup={item.sub && 'menu'}
                aria-expanded={item.sub && sub?.entry === item}
                aria-description={item.checked ? 'checked' : undefined}
                aria-keyshortcuts={item.shortcut}
                onClick={(event) => (item.sub ? openSub(item, event.currentTarget, event.detail === 0) : choose(item))}
              >
                <span className="mb-check" aria-hidden>
                  {item.checked ? '✓' : item.icon && <item.icon size={15} />}
                </span>
                <span className="mb-label">{item.label}</span>
                <span className="mb-key" aria-hidden>
                  {item.sub ? '▸' : item.shortcut}
                </span>
              </button>
            </div>
          ),
        )}
      </div>
      {sub && (
        <MenuList
          key={sub.entry.label}
          label={sub.entry.label}
          items={sub.entry.sub!}
          at={sub.at}
          orEndAt={sub.orEndAt}
          byKey={sub.byKey}
          className="ctx-menu"
          onDone={onDone}
          onSideways={(step) => step < 0 && setSub(null)}
        />
      )}
    </>
  );
}

/** While a menu is open: closes it on a press outside all that match a selector, and when the window changes. */
export function useDismissal(isOpen: boolean, insideSelector: string, close: () => void): void {
  const dismiss = useEffectEvent(({ target }: Event) => {
    if (!(target instanceof Element && target.closest(insideSelector))) close();
  });
  useEffect(() => {
    if (!isOpen) return;
    const listening = new AbortController();
    window.addEventListener('pointerdown', dismiss, { signal: listening.signal, capture: true });
    for (const name of ['blur', 'resize']) window.addEventListener(name, dismiss, { signal: listening.signal });
    return () => listening.abort();
  }, [isOpen]);
}

/** Where a menu opens that a key has asked for: under the start of an element. */
export function below(element: Element): Point {
  const { left, bottom } = element.getBoundingClientRect();
  return { x: left, y: bottom };
}

function enabledEntries(list: HTMLElement): HTMLElement[] {
  return [...list.querySelectorAll<HTMLElement>('button:enabled')];
}

function firstEntry(list: HTMLElement): HTMLElement | undefined {
  return enabledEntries(list)[0];
}

/** Arrows go round the list, Home and End to its ends. */
function entryAfterKey(entries: HTMLElement[], focused: HTMLElement, { key }: KeyboardEvent) {
  const place = entries.indexOf(focused);
  if (key === 'ArrowDown') return entries[(place + 1) % entries.length];
  if (key === 'ArrowUp') return entries.at(Math.max(place, 0) - 1);
  if (key === 'Home') return entries[0];
  return key === 'End' ? entries.at(-1) : undefined;
}

interface Typed {
  text: string;
  at: number;
}

/** Between two letters of one word, in milliseconds. */
const longestPause = 1000;

/** What is typed without a pause leads to the entry that begins with it, and one letter again and again to the next one. */
function entryTyped(entries: HTMLElement[], focused: HTMLElement, event: KeyboardEvent, typed: Typed) {
  const { key, ctrlKey, metaKey, timeStamp } = event;
  const before = timeStamp - typed.at < longestPause ? typed.text : '';
  // A space presses the entry, unless it goes on with a name.
  if (!/^[\p{L}\p{N} ]$/u.test(key) || (key === ' ' && !before) || ctrlKey || metaKey) return undefined;
  const letter = key.toLowerCase();
  const text = before + letter;
  Object.assign(typed, { text, at: timeStamp });
  const isOneLetter = text === letter.repeat(text.length);
  const from = entries.indexOf(focused) + (isOneLetter ? 1 : 0);
  const startsSo = (entry: HTMLElement) =>
    entry
      .querySelector('.mb-label')!
      .textContent.toLowerCase()
      .startsWith(isOneLetter ? letter : text);
  return [...entries.slice(from), ...entries.slice(0, from)].find(startsSo) ?? focused;
}
