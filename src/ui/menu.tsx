/*
 * Draws a button that toggles a list of commands, and drives that list by keyboard. Opening moves
 * the focus to the first enabled entry, and from then on the list finds the entries to step
 * through in the page itself. A choice, Escape, Tab, a press outside or a second click on the
 * button closes it. Choice and Escape also hand the focus back to the button, since the focused
 * entry goes away with the list.
 */
import { ChevronDown, type LucideIcon } from 'lucide-react';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';

export interface MenuEntry {
  label: string;
  icon?: LucideIcon;
  /** The keys that do the same. */
  keys?: string | undefined;
  disabled?: boolean;
  run: () => void;
}

interface MenuProps {
  label: string;
  entries: readonly (MenuEntry | 'separator')[];
}

/** A button that drops down a list of commands. */
export function Menu({ label, entries }: MenuProps) {
  const [open, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const list = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (!open) return;
    enabledItems(list.current)[0]?.focus();
    const closeOutside = ({ target }: PointerEvent) => {
      // The parent holds the button as well as the list. A press on the button must count as
      // inside: closed here, the list would be opened again by the click that follows.
      if (!list.current?.parentElement?.contains(target as Node)) setOpen(false);
    };
    window.addEventListener('pointerdown', closeOutside);
    return () => window.removeEventListener('pointerdown', closeOutside);
  }, [open]);

  const close = () => {
    setOpen(false);
    button.current?.focus();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const items = enabledItems(list.current);
    const at = items.indexOf(document.activeElement as HTMLButtonElement);
    // The remainder taken below makes the arrows go round: of 3 entries, Up from 0 gives 2, and
    // Down from 2 gives 3, which becomes 0.
    const target = { ArrowDown: at + 1, ArrowUp: at - 1 + items.length, Home: 0, End: items.length - 1 }[event.key];
    if (event.key === 'Escape') close();
    else if (event.key === 'Tab') setOpen(false);
    else if (target !== undefined && items.length > 0) items[target % items.length].focus();
    else return;
    // Tab keeps its default, so the browser still moves the focus on.
    if (event.key !== 'Tab') event.preventDefault();
    event.stopPropagation();
  };

  return (
    <div className="menu">
      <button
        ref={button}
        type="button"
        className="tb"
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        {label}
        <ChevronDown size={14} aria-hidden />
      </button>
      {open && (
        <div ref={list} className="menu-list" role="menu" aria-label={label} tabIndex={-1} onKeyDown={onKeyDown}>
          {entries.map((entry, index) =>
            entry === 'separator' ? (
              // biome-ignore lint/suspicious/noArrayIndexKey: separators have nothing else to tell them apart
              <hr key={index} />
            ) : (
              <MenuItem
                key={entry.label}
                entry={entry}
                onChoose={() => {
                  // Closing focuses the button first, so an entry that moves the focus elsewhere
                  // has the last word.
                  close();
                  entry.run();
                }}
              />
            ),
          )}
        </div>
      )}
    </div>
  );
}

function MenuItem({
  entry: { label, icon: Icon, keys, disabled },
  onChoose,
}: {
  entry: MenuEntry;
  onChoose: () => void;
}) {
  return (
    <button type="button" role="menuitem" disabled={disabled} onClick={onChoose}>
      {Icon && <Icon size={16} aria-hidden />}
      {label}
      {keys && <kbd>{keys}</kbd>}
    </button>
  );
}

function enabledItems(list: HTMLElement | null): HTMLButtonElement[] {
  return [...(list?.querySelectorAll<HTMLButtonElement>('[role="menuitem"]:not(:disabled)') ?? [])];
}
