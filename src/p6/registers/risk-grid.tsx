import type { ReactNode } from 'react';
import { cellScore, riskBand } from '../../core/checks/risk';
import type { RiskMatrix } from '../../core/schedule/schedule';
import { classNames } from '../../ui/class-names';
import './risks.css';

interface RiskGridProps {
  label: string;
  matrix: RiskMatrix;
  /** What a cell holds, by its probability and its impact level. */
  cell: (probability: number, impact: number) => ReactNode;
  titleOf?: (probability: number, impact: number) => string;
}

/** The cells of a risk matrix in the colours of their bands: the highest probability at the top, the lowest impact first. */
export function RiskGrid({ label, matrix, cell, titleOf }: RiskGridProps) {
  const { probability, impact } = matrix;
  const levels = probability.map((level, p) => ({ ...level, p })).reverse();
  return (
    <div className="risk-grid painted">
      <table aria-label={label}>
        <tbody>
          {levels.map(({ label: name, p }) => (
            <tr key={p}>
              <th scope="row" title={name}>
                <span>{name}</span>
              </th>
              {impact.map((_, i) => (
                <td
                  // biome-ignore lint/suspicious/noArrayIndexKey: levels are known by their place
                  key={i}
                  className={classNames('risk-cell', riskBand(matrix, cellScore(matrix, p, i)))}
                  title={titleOf?.(p, i)}
                >
                  {cell(p, i)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
        <tfoot>
          <tr>
            <td />
            {impact.map(({ label: name }, i) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: levels are known by their place
              <th key={i} scope="col" title={name}>
                <span>{name}</span>
              </th>
            ))}
          </tr>
        </tfoot>
      </table>
    </div>
  );
}
