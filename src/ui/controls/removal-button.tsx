import { X } from 'lucide-react';
import type { MouseEvent } from 'react';
import { flushSync } from 'react-dom';
import { controlAfter } from '../focus';

interface RemovalButtonProps {
  /** Its name and its tooltip. */
  title: string;
  /** Shows the name as a link instead of an icon. */
  isLink?: boolean;
  /**
   * A removal that asks first is done once its promise is kept, whatever the answer was. Without it the button is
   * disabled.
   */
  onRemove: (() => unknown) | undefined;
}

/**
 * Removes its row of a table, or of another part of the page with `data-rows`. The focus goes to the row that moves up,
 * else to the last one, else to what follows them all; a part that takes it from what the mouse uses keeps it.
 */
export function RemovalButton({ title, isLink, onRemove }: RemovalButtonProps) {
  const remove = (event: MouseEvent) => {
    // A row that goes is not selected by the same click.
    event.stopPropagation();
    const isTaken = ![event.currentTarget, document.body].includes(document.activeElement as HTMLElement);
    const rows = event.currentTarget.closest('table, [data-rows]')!;
    const buttons = () => [...rows.querySelectorAll<HTMLElement>('[data-removal]')];
    const place = buttons().indexOf(event.currentTarget as HTMLElement);
    const behind = controlAfter(rows);
    const goOn = () => {
      if (isTaken) return;
      const left = rows.isConnected ? buttons() : [];
      (left[place] ?? left.at(-1) ?? behind)?.focus();
    };
    const asking = flushSync(onRemove!);
    if (asking instanceof Promise) void asking.then(goOn);
    else goOn();
  };
  return (
    <button
      type="button"
      className={isLink ? 'link' : 'icon-btn'}
      title={isLink ? undefined : title}
      aria-label={title}
      aria-disabled={!onRemove}
      data-removal
      onClick={onRemove && remove}
    >
      {isLink ? title : <X size={14} aria-hidden />}
    </button>
  );
}
