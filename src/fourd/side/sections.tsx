import type { ComponentProps, ReactNode } from 'react';
import { andMore } from '../../basics/texts';
import { classNames } from '../../ui/class-names';
import { useFocusAfterMouse } from '../../ui/use-focus-after-mouse';

/** One subject of a tab, under its heading. */
export function Section({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <section>
      <h3>{title}</h3>
      {children}
    </section>
  );
}

interface ButtonProps extends Pick<ComponentProps<'button'>, 'title' | 'disabled' | 'onClick' | 'children'> {
  /** The main one of its section stands out. */
  isMain?: boolean;
}

/** A button of a section. Disabled, it keeps the focus, as its own action may have left it nothing to do. */
export function Button({ isMain, disabled, onClick, ...button }: ButtonProps) {
  return (
    <button
      type="button"
      className={classNames('tb', isMain ? 'primary' : 'framed')}
      aria-disabled={disabled}
      onClick={disabled ? undefined : onClick}
      {...button}
    />
  );
}

/** Kept records with what can be done to each. Space plays the sequence after a click there; it removes no further one. */
export function Entries({ children }: { children: ReactNode }) {
  return (
    <ul className="side-entries" data-rows {...useFocusAfterMouse<HTMLUListElement>()}>
      {children}
    </ul>
  );
}

/** The name of a property. Where it is too long it breaks after the name of its set, not in the middle of a word. */
export function PropertyName({ name }: { name: string }) {
  const end = name.lastIndexOf('.') + 1;
  if (end === 0) return name;
  return (
    <>
      {name.slice(0, end)}
      <wbr />
      {name.slice(end)}
    </>
  );
}

interface CappedListProps<Item> {
  items: readonly Item[];
  most: number;
  children: (item: Item) => ReactNode;
}

/** The first items of a list that may be very long, and how many more there are. */
export function CappedList<Item>({ items, most, children }: CappedListProps<Item>) {
  if (items.length === 0) return null;
  return (
    <ul className="side-lines capped">
      {items.slice(0, most).map((item, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines hold no state, and two may read alike
        <li key={place}>{children(item)}</li>
      ))}
      {items.length > most && <li className="muted">{andMore(items.length - most)}</li>}
    </ul>
  );
}

/** The Activity IDs of the first activities in one line, and how many more there are. */
export function cappedCodes(activities: readonly { code: string }[], most: number): string {
  const codes = activities.slice(0, most).map(({ code }) => code);
  return codes.join(', ') + (activities.length > most ? ` ${andMore(activities.length - most)}` : '');
}
