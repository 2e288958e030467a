import type { ReactNode } from 'react';
import { classNames } from '../../ui/class-names';

interface MetricTileProps {
  label: string;
  value: ReactNode;
  /** Its tooltip. */
  hint?: string;
  /** How the value is to be taken. */
  tone?: 'good' | 'bad' | undefined;
}

/** One figure under its name. */
export function MetricTile({ label, value, hint, tone }: MetricTileProps) {
  return (
    <div className="tile" title={hint}>
      <span>{label}</span>
      <b className={classNames('tile-value', tone)}>{value}</b>
    </div>
  );
}
