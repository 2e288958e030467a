import type { LucideIcon } from 'lucide-react';

interface ToolButtonProps {
  label: string;
  icon?: LucideIcon;
  /** Without it the button is disabled. */
  onClick: (() => void) | undefined;
  /** The one that is pressed most. */
  primary?: boolean;
}

/** A button for what is done to the selected record. Disabled, it keeps the focus, as its own action may have removed that. */
export function ToolButton({ label, icon: Icon, onClick, primary }: ToolButtonProps) {
  return (
    <button type="button" className={primary ? 'tb primary' : 'tb framed'} aria-disabled={!onClick} onClick={onClick}>
      {Icon && <Icon size={14} aria-hidden />}
      {label}
    </button>
  );
}
