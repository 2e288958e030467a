import { P6DialogFrame } from '../../panes/dialog/p6-dialog';

/** Maintains the sets of projects that windows can be limited to. */
export function PortfoliosDialog() {
  return (
    <P6DialogFrame title="Project Portfolios" help="portfolios">
      {null}
    </P6DialogFrame>
  );
}
