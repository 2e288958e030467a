import type { ReactNode } from 'react';

interface BarToggleProps {
  title: string;
  isOn: boolean;
  onToggle: () => void;
  children: ReactNode;
}

/** A button in a bar over the 3D view that opens and closes a tool. */
export function BarToggle({ title, isOn, onToggle, children }: BarToggleProps) {
  return (
    <button type="button" className="tb" title={title} aria-pressed={isOn} onClick={onToggle}>
      {children}
    </button>
  );
}
