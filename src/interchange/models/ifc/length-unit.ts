import type { StepFile } from './step-file';
import { idsIn, ifcValueText, type StepLine, type StepValue } from './step-line';

/**
 * The length of the project's unit in metres. The IFC library is not asked: it ignores a factor that is written as a
 * bare number, and takes the last where a program has labelled areas and volumes as lengths too.
 */
export function metresPerUnit(file: StepFile): number {
  const [project] = file.idsOf('IFCPROJECT');
  const [assignment] = linesIn(file, file.line(project)?.values[8]);
  const unit = linesIn(file, assignment?.values[0]).find(({ values }) => values[1] === 'LENGTHUNIT');
  const metres = metresOf(file, unit);
  return metres > 0 && Number.isFinite(metres) ? metres : 1;
}

const prefixes = new Map([
  ['KILO', 1000],
  ['HECTO', 100],
  ['DECA', 10],
  ['DECI', 0.1],
  ['CENTI', 0.01],
  ['MILLI', 0.001],
  ['MICRO', 0.000_001],
]);

/** A unit can be given in another, as a foot in inches; a longer chain than this runs in a circle. */
const longestChain = 8;

function metresOf(file: StepFile, unit: StepLine | undefined, depth = 0): number {
  if (!unit || depth > longestChain) return 1;
  if (unit.type === 'IFCSIUNIT') return prefixes.get(ifcValueText(unit.values[2])) ?? 1;
  const [factor, otherUnit] = linesIn(file, unit.values[3])[0]?.values ?? [];
  return Number(ifcValueText(factor)) * metresOf(file, linesIn(file, otherUnit)[0], depth + 1);
}

function linesIn(file: StepFile, value: StepValue | undefined): StepLine[] {
  return idsIn(value).flatMap((id) => file.line(id) ?? []);
}
