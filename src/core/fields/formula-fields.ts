import { messageOf } from '../../basics/errors';
import { remembered } from '../../basics/remembered';
import { fieldLabels } from '../schedule/formula-labels';
import type { Schedule, UdfDefinition } from '../schedule/schedule';
import type { ColumnDef } from './column';
import { columnFinder, columnsFor, fieldLookup } from './columns';
import { compileFormula } from './formula';

/** The columns to write formulas with: all that hold figures or dates. Of several with one label, formulas mean the last. */
export function formulaColumns(schedule: Schedule): readonly ColumnDef[] {
  return figureColumns(columnsFor(schedule));
}

const figureColumns = remembered((columns: readonly ColumnDef[]): readonly ColumnDef[] => {
  const figures = columns.filter(({ type }) => ['number', 'percent', 'duration', 'date'].includes(type));
  return [...new Map(figures.map((column) => [column.label.toLowerCase(), column])).values()];
});

/** What is wrong with the formula of a user field, as a sentence; null when it can be worked out. */
export function formulaFault({ name, formula = '' }: UdfDefinition, schedule: Schedule): string | null {
  try {
    compileFormula(formula, fieldLookup(columnsFor(schedule)));
  } catch (error) {
    return messageOf(error);
  }
  return fieldsBehind(formula, schedule).has(name.toLowerCase()) ? `[${name}] would need its own result` : null;
}

/** The labels, in small letters, of all columns that a formula needs, also through the formulas of others. */
function fieldsBehind(formula: string, schedule: Schedule): ReadonlySet<string> {
  const { udfDefs = [] } = schedule;
  const columnOf = columnFinder(columnsFor(schedule));
  const formulas = new Map(udfDefs.map((field) => [field.name.toLowerCase(), field.formula ?? '']));
  const labels = new Set<string>();
  const add = (text: string) => {
    for (const label of fieldLabels(text)) {
      const needed = (columnOf(label)?.label ?? label).toLowerCase();
      if (labels.has(needed)) continue;
      labels.add(needed);
      add(formulas.get(needed) ?? '');
    }
  };
  add(formula);
  return labels;
}

/** What a half-typed formula could become: the text with each column that the last open bracket may stand for. */
export function formulaCompletions(typed: string, schedule: Schedule): string[] {
  const open = typed.lastIndexOf('[');
  const isInField = open > typed.lastIndexOf(']');
  const start = isInField ? typed.slice(0, open) : typed;
  const wanted = isInField ? typed.slice(open + 1).toLowerCase() : '';
  const isPlaceForField = isInField || /(^|[-+*/(,])\s*$/.test(typed);
  return isPlaceForField
    ? formulaColumns(schedule)
        .filter(({ label }) => label.toLowerCase().startsWith(wanted))
        .map(({ label }) => `${start}[${label}]`)
    : [];
}
