/*
 * Edits the level names and the lower limits of a risk matrix in a grid with one row per level.
 * The two scales are paired by place, so a row's place is what ties an edit to its level. Changes
 * are handed to the edit function of the caller as functions on the matrix, and the grid shows
 * them when a new matrix is passed in.
 */
import { isFreeLabel, withImpact, withLabel, withProbability } from '../../core/edits/risk-matrix';
import type { RiskMatrix } from '../../core/schedule/schedule';
import { AmountInput } from '../../panes/amount-input';
import { fieldsNamedBy } from '../../panes/field-columns';
import { NumberInput, SettledInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';

interface RiskThresholdsProps {
  matrix: RiskMatrix;
  edit: (change: (matrix: RiskMatrix) => RiskMatrix, field: string) => void;
}

/** A level of both scales; one that came from a file may end before the other. */
interface Level {
  probability: RiskMatrix['probability'][number] | undefined;
  impact: RiskMatrix['impact'][number] | undefined;
}

/** The names of the levels, and from where on typed percentages, delays and amounts fall into them. */
export function RiskThresholds({ matrix, edit }: RiskThresholdsProps) {
  const { probability, impact } = matrix;
  // The longer scale sets the number of rows: five probabilities and four impacts give five rows,
  // the last with an undefined impact and therefore no impact inputs.
  const levels = Array.from(
    { length: Math.max(probability.length, impact.length) },
    (_, place): Level => ({ probability: probability[place], impact: impact[place] }),
  );
  // Because there are only as many rows as the longer scale has levels, at least one side is
  // present. The probability's label wins where both exist.
  const nameOf = (level: Level) => (level.probability ?? level.impact)!.label;
  const field = fieldsNamedBy(nameOf);
  // Blanks around the name are dropped first, and a label that isFreeLabel refuses leaves the
  // matrix as it was.
  const rename = (place: number, typed: string) => {
    const label = typed.trim();
    if (isFreeLabel(matrix, place, label)) edit((edited) => withLabel(edited, place, label), `label ${place}`);
  };
  const columns = [
    field({ head: 'Level' }, SettledInput, (level, place) => ({
      title: `Name of level ${place + 1}`,
      value: nameOf(level),
      onChange: (typed) => rename(place, typed),
    })),
    field(
      { head: 'Probability from %', ...look },
      NumberInput,
      (level, place) =>
        level.probability && {
          value: level.probability.from,
          onChange: (from) => edit((edited) => withProbability(edited, place, { from }), `percent ${place}`),
        },
    ),
    field(
      { head: 'Impact from days', ...look },
      NumberInput,
      (level, place) =>
        level.impact && {
          value: level.impact.scheduleDays,
          onChange: (scheduleDays) => edit((edited) => withImpact(edited, place, { scheduleDays }), `days ${place}`),
        },
    ),
    field(
      { head: 'Impact from cost', ...look },
      AmountInput,
      (level, place) =>
        level.impact && {
          value: level.impact.cost,
          onChange: (cost) => edit((edited) => withImpact(edited, place, { cost }), `cost ${place}`),
        },
    ),
  ];
  return <Grid label="Thresholds" columns={columns} rows={levels} />;
}

/**
 * The const assertion keeps 'right' as a literal type; otherwise it would widen to string.
 */
const look = { width: 150, align: 'right' } as const;
