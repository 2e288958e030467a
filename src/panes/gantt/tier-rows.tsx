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
export function TierRows(props: TierRowsProps) {
  return (
    <>
      <TierRow row="top" margins={5} {...props} />
      <TierRow row="bottom" margins={2} {...props} />
    </>
  );
}

function TierRow({ row, margins, tiers, scale, inView, pane }: TierRowsProps & { row: keyof Tiers; margins: number }) {
  const nameOf = useCellNames({ letters: `.tier.${row}`, margins, pane, drawn: inView });
  return tierCells(tiers[row], scale, inView).map((cell) => (
    <div key={cell.start} className={`tier ${row}`} style={{ left: cell.left, width: cell.width }}>
      <span>{nameOf(cell)}</span>
    </div>
  ));
}
