import { makeId } from '../../basics/ids';
import { aText, distinctRecords, listOf, recordWith } from '../../basics/shapes';

/** A named set of stored projects, which the whole team shares. */
export interface Portfolio {
  id: string;
  name: string;
  description: string;
  /** The stored ids of its projects. Those of deleted projects stay. */
  projectIds: string[];
}

const aPortfolio = recordWith<Portfolio>(
  { id: aText, name: aText, description: aText, projectIds: listOf(aText) },
  ['id'],
  () => ({ name: '', description: '', projectIds: [] }),
);

/** The portfolios of a value from outside. */
export function portfoliosOf(value: unknown): Portfolio[] {
  return distinctRecords(aPortfolio, value);
}

export function newPortfolio(): Portfolio {
  return { id: makeId('pf'), name: 'New Portfolio', description: '', projectIds: [] };
}

/** A portfolio of its own with the same projects. */
export function copyOfPortfolio({ name, description, projectIds }: Portfolio): Portfolio {
  return { id: makeId('pf'), name: `${name} (copy)`, description, projectIds: [...projectIds] };
}

/** The portfolio with a project in it, as the last one, or without it. */
export function withProjectInPortfolio(portfolio: Portfolio, projectId: string, isIn: boolean): Portfolio {
  const others = portfolio.projectIds.filter((id) => id !== projectId);
  return { ...portfolio, projectIds: isIn ? [...others, projectId] : others };
}
