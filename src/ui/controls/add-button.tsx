import { Plus } from 'lucide-react';

interface AddButtonProps {
  label: string;
  /** A few muted words on what the new row is good for. */
  hint?: string;
  /** Without it the button is disabled. */
  onClick: (() => void) | undefined;
}

/** The line under a grid whose button gives it another row. */
export function AddButton({ label, hint, onClick }: AddButtonProps) {
  return (
    <div className="inline">
      <button type="button" className="tb framed" aria-disabled={!onClick} onClick={onClick}>
        <Plus size={14} aria-hidden />
        {label}
      </button>
      {hint && <small className="muted">{hint}</small>}
    </div>
  );
}
