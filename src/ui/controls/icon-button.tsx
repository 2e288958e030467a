import type { LucideIcon } from 'lucide-react';
import { useContext } from 'react';
import { OnPaper } from '../use-printing';

interface IconButtonProps {
  icon: LucideIcon;
  /** Its name and its tooltip. */
  title: string;
  /** Without it the button is disabled. */
  onClick: (() => void) | undefined;
  /** For a button that switches something on and off. */
  pressed?: boolean | undefined;
}

/** A button that shows only an icon. Disabled, it keeps the focus, as its own action may have left it nothing to do. */
export function IconButton({ icon: Icon, title, onClick, pressed }: IconButtonProps) {
  if (useContext(OnPaper)) return null;
  return (
    <button
      type="button"
      className="icon-btn"
      title={title}
      aria-label={title}
      aria-disabled={!onClick}
      tabIndex={onClick ? undefined : -1}
      aria-pressed={pressed}
      onClick={onClick}
    >
      <Icon size={16} aria-hidden />
    </button>
  );
}
