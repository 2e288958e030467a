import { messageOf } from '../../basics/errors';
import { activityColumnCatalogue } from './catalogue';
import { fieldLookup } from './columns';
import { compileFormula } from './formula';

/** The columns that formulas and conditions are written with: the figures and dates that every activity has. */
export const formulaColumns = activityColumnCatalogue.filter(({ type }) =>
  ['number', 'percent', 'duration', 'date'].includes(type),
);

const lookup = fieldLookup(formulaColumns);

/** What is wrong with a formula, as a sentence with its place; null when it can be worked out. */
export function formulaFault(formula: string): string | null {
  try {
    compileFormula(formula, lookup);
    return null;
  } catch (error) {
    return messageOf(error);
  }
}

/** What a half-typed formula could become: the text with each column that the last open bracket may stand for. */
export function formulaCompletions(typed: string): string[] {
  const open = typed.lastIndexOf('[');
  const isInField = open > typed.lastIndexOf(']');
  const start = isInField ? typed.slice(0, open) : typed;
  const wanted = isInField ? typed.slice(open + 1).toLowerCase() : '';
  const isPlaceForField = isInField || /(^|[-+*/(,])\s*$/.test(typed);
  return isPlaceForField
    ? formulaColumns
        .filter(({ label }) => label.toLowerCase().startsWith(wanted))
        .map(({ label }) => `${start}[${label}]`)
    : [];
}
