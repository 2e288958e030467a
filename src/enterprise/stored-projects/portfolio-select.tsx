import { usePortfolios } from '../../state/company-settings';
import { Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';

interface PortfolioSelectProps {
  /** The id of a portfolio. Empty, or that of one that is no more, stands for all projects. */
  value: string;
  onChange: (id: string) => void;
  /** The words for all projects. */
  all: string;
}

/** Chooses the portfolio that a window is limited to. */
export function PortfolioSelect({ value, onChange, all }: PortfolioSelectProps) {
  const portfolios = usePortfolios();
  const known = portfolios.some(({ id }) => id === value) ? value : '';
  const options = [['', all] as const, ...portfolios.map(({ id, name }) => [id, name] as const)];
  return (
    <Field label="Portfolio" className="inline">
      <Select value={known} options={options} onChange={onChange} />
    </Field>
  );
}
