import type { ReactNode } from 'react';
import { classNames } from '../../src/ui/class-names';

interface KpiProps {
  k: string;
  v: string | number;
  sub?: string | undefined;
  tone?: 'good' | 'warn' | 'bad' | undefined;
}

/** A tile with one key figure. */
export function Kpi({ k, v, sub, tone }: KpiProps) {
  return (
    <div className={classNames('kpi', tone)}>
      <div className="k">{k}</div>
      <div className="v">{v}</div>
      {sub && <div className="s">{sub}</div>}
    </div>
  );
}

interface TilesProps {
  /** Their labels are symbols such as "SPI(t)", in which a capital means something else. */
  haveSymbols?: boolean;
  children: ReactNode;
}

/** A row of such tiles. */
export function Tiles({ haveSymbols, children }: TilesProps) {
  return <div className={classNames('out', haveSymbols && 'symbols')}>{children}</div>;
}
