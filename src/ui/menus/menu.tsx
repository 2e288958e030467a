/*
 * Puts menus behind buttons, either a single one or a bar of titles that share one open menu.
 * Opening takes a snapshot of the entries and of the place under the button, and keeps it in
 * state; that state is handed to `MenuList`, which draws the entries and handles the keys inside.
 * Closing sets the state to null, whether by a choice, a key, a press outside or a second click.
 * In the bar, showing another menu just replaces the snapshot, so the former one closes by itself.
 */
import { ChevronDown, type LucideIcon } from 'lucide-react';
import { type KeyboardEvent, useRef, useState } from 'react';
import { classNames } from '../class-names';
import { type MenuItem, MenuList, type Point, useDismissal } from './menu-list';

/** A title with its entries, which are made when the menu opens and so tell how things stand then. */
export type TitledMenu = readonly [title: string, items: () => readonly MenuItem[]];

interface OpenMenu {
  title: string;
  items: readonly MenuItem[];
  at: Point;
  byKey: boolean;
}

/**
 * Calls `items` once per opening, so redraws keep the same entries. The point must stay the same
 * object too, because `MenuList` places itself anew whenever it gets another one.
 */
function opened([title, items]: TitledMenu, button: Element, byKey: boolean): OpenMenu {
  const { left, bottom } = button.getBoundingClientRect();
  return { title, items: items(), at: { x: left, y: bottom + 2 }, byKey };
}

/** A button that drops down a menu. */
export function Menu({ menu, icon: Icon }: { menu: TitledMenu; icon?: LucideIcon }) {
  const [open, setOpen] = useState<OpenMenu | null>(null);
  const close = () => setOpen(null);
  // The button lies inside this selector, so a press on it is left to its own click, which then
  // closes the menu.
  useDismissal(open !== null, '.menu.open', close);
  return (
    <div className={classNames('menu', open && 'open')}>
      <button
        type="button"
        className="tb"
        title={menu[0]}
        aria-haspopup="menu"
        aria-expanded={open !== null}
        onClick={(event) => setOpen(open ? null : opened(menu, event.currentTarget, event.detail === 0))}
      >
        {Icon && <Icon size={14} aria-hidden />}
        {menu[0]}
        <ChevronDown size={14} aria-hidden />
      </button>
      {open && <MenuList {...open} label={open.title} className="mb-drop" isHanging onDone={close} />}
    </div>
  );
}

/** A row of menus of which one is open at a time. It is one stop for Tab; the arrows move along it. */
export function MenuBar({ menus, className }: { menus: readonly TitledMenu[]; className: string }) {
  const bar = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState<OpenMenu | null>(null);
  const close = () => setOpen(null);
  // The whole bar counts as inside: a press on another title switches menus instead of closing
  // first.
  useDismissal(open !== null, '[role="menubar"]', close);

  // The child selector leaves out the buttons of an open list, which lie deeper, so the index
  // matches the place in `menus`.
  const titleAt = (place: number) => bar.current!.querySelectorAll<HTMLElement>('.mb-item > button')[place];
  const show = (place: number, byKey: boolean) => setOpen(opened(menus[place], titleAt(place), byKey));
  // Adding the length keeps the remainder from going negative: of 3 menus, a step of -1 from 0
  // gives 2, and 1 from 2 gives 0.
  const beside = (place: number, step: number) => (place + step + menus.length) % menus.length;
  // Enter and Space are let through and press the title; such a click has a `detail` of 0, which
  // counts as opened by key.
  const onTitleKey = (event: KeyboardEvent, place: number) => {
    if (event.key === 'ArrowDown') show(place, true);
    else if (event.key === 'ArrowLeft') titleAt(beside(place, -1)).focus();
    else if (event.key === 'ArrowRight') titleAt(beside(place, 1)).focus();
    else return;
    event.preventDefault();
    event.stopPropagation();
  };

  return (
    <div ref={bar} className={className} role="menubar">
      {menus.map(([title], place) => {
        // Titles tell the menus apart, so no two in a bar may be the same.
        const isOpen = open?.title === title;
        return (
          <div key={title} className="mb-item" role="none">
            <button
              type="button"
              role="menuitem"
              className={isOpen ? 'open' : undefined}
              tabIndex={place === 0 ? 0 : -1}
              aria-haspopup="menu"
              aria-expanded={isOpen}
              // The focus stays with the work, and comes back there when the menu closes.
              onMouseDown={(event) => event.preventDefault()}
              onClick={(event) => (isOpen ? close() : show(place, event.detail === 0))}
              onMouseEnter={() => open && !isOpen && show(place, false)}
              onKeyDown={(event) => onTitleKey(event, place)}
            >
              {title}
            </button>
            {isOpen && (
              <MenuList
                {...open}
                label={title}
                className="mb-drop"
                isHanging
                onDone={close}
                onSideways={(step) => show(beside(place, step), true)}
              />
            )}
          </div>
        );
      })}
    </div>
  );
}
