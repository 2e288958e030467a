import { formatNumber } from '../core/fields/display';
import { formatCompact } from '../core/reports/texts';

/** A figure in few signs, such as "1.23M", with the exact one behind it. */
export function Figure({ value, unit }: { value: number; unit?: string }) {
  return <span title={formatNumber(value)}>{formatCompact(value, unit)}</span>;
}
