import type { LucideIcon } from 'lucide-react';

interface ToolButtonProps {
  label: string;
  icon?: LucideIcon;
  /** Its tooltip. */
  title?: string;
  /** Without it the button is disabled. */
  onClick: (() => void) | undefined;
  /** For a button that switches something on and off. */
  pressed?: boolean;
  /** The one that is pressed most. */
  primary?: boolean;
}

/** A button with a word on it. Disabled, it keeps the focus, as its own action may have taken away what it is for. */
export function ToolButton({ label, icon: Icon, title, onClick, pressed, primary }: ToolButtonProps) {
  return (
    <button
      type="button"
      className={primary ? 'tb primary' : 'tb framed'}
      title={title}
      aria-disabled={!onClick}
      aria-pressed={pressed}
      onClick={onClick}
    >
      {Icon && <Icon size={14} aria-hidden />}
      {label}
    </button>
  );
}
