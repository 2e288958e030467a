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
