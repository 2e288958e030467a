import { type TierCell, type Tiers, tierCells } from './tiers';
import type { Stretch, Timescale } from './timescale';
import './tier-rows.css';

interface TierRowsProps {
  tiers: Tiers;
  scale: Timescale;
  inView: Stretch;
  /** Whether a cell is wide enough for its label. */
  hasRoom: (cell: TierCell, tier: keyof Tiers) => boolean;
}

/** The cells of both tiers, as far as they are in view. The style sheet of the chart says how high they are. */
export function TierRows({ tiers, scale, inView, hasRoom }: TierRowsProps) {
  return (['top', 'bottom'] as const).map((tier) =>
    tierCells(tiers[tier], scale, inView).map((cell) => (
      <div key={`${tier} ${cell.start}`} className={`tier ${tier}`} style={{ left: cell.left, width: cell.width }}>
        {hasRoom(cell, tier) && <span>{cell.label}</span>}
      </div>
    )),
  );
}
