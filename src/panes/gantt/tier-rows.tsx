import type { RefObject } from 'react';
import { useCellNames } from './cell-names';
import { type Tiers, tierCells } from './tiers';
import type { Stretch, Timescale } from './timescale';
import './tier-rows.css';

interface TierRowsProps {
  tiers: Tiers;
  scale: Timescale;
  inView: Stretch;
  /** None on paper. */
  pane?: RefObject<HTMLElement | null>;
}

/** The cells of both tiers, as far as they are in view. The style sheet of the chart says how high they are. */
export function TierRows({ tiers, scale, inView, pane }: TierRowsProps) {
  const nameOf = useCellNames({ head: '.tier', pane, drawn: inView });
  return (['top', 'bottom'] as const).map((tier) =>
    tierCells(tiers[tier], scale, inView).map((cell) => (
      <div key={`${tier} ${cell.start}`} className={`tier ${tier}`} style={{ left: cell.left, width: cell.width }}>
        <span>{nameOf(cell)}</span>
      </div>
    )),
  );
}
