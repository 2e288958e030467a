import { X } from 'lucide-react';
import type { MouseEvent } from 'react';
import { flushSync } from 'react-dom';
import { controlAfter } from '../focus';

interface RemovalButtonProps {
  /** Its name and its tooltip. */
  title: string;
  /**
   * A removal that asks first is done once its promise is kept, whatever the answer was. Without it the button is
   * disabled.
   */
  onRemove: (() => unknown) | undefined;
}

/**
 * Removes its row of a table, or of another part of the page with `data-rows`. The focus goes to the row that moves up,
 * else to the last one, else to what follows them all.
 */
export function RemovalButton({ title, onRemove }: RemovalButtonProps) {
  const remove = (event: MouseEvent) => {
    // A row that goes is not selected by the same click.
    event.stopPropagation();
    const rows = event.currentTarget.closest('table, [data-rows]')!;
    const buttons = () => [...rows.querySelectorAll<HTMLElement>('[data-removal]')];
    const place = buttons().indexOf(event.currentTarget as HTMLElement);
    const behind = controlAfter(rows);
    const goOn = () => {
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
      className="icon-btn"
      title={title}
      aria-label={title}
      aria-disabled={!onRemove}
      data-removal
      onClick={onRemove && remove}
    >
      <X size={14} aria-hidden />
    </button>
  );
}
