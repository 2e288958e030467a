import { formatWholeNumber } from '../../core/fields/display';

/** An amount in whole money, marked when it is below zero. */
export function BudgetFigure({ amount }: { amount: number }) {
  return <span className={amount <= -0.5 ? 'bad' : undefined}>{formatWholeNumber(amount)}</span>;
}
