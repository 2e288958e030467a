import { withImpact, withLabel, withProbability } from '../../core/edits/risk-matrix';
import type { RiskMatrix } from '../../core/schedule/schedule';
import { AmountInput } from '../../panes/amount-input';
import { NumberInput, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';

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
  const levels = Array.from(
    { length: Math.max(probability.length, impact.length) },
    (_, place): Level => ({ probability: probability[place], impact: impact[place] }),
  );
  const nameOf = (level: Level) => (level.probability ?? level.impact)!.label;
  const columns: GridColumn<Level>[] = [
    {
      head: 'Level',
      cell: (level, place) => (
        <TextInput
          title={`Name of level ${place + 1}`}
          value={nameOf(level)}
          onChange={(label) => edit((edited) => withLabel(edited, place, label), `label ${place}`)}
        />
      ),
    },
    {
      head: 'Probability from %',
      width: 150,
      align: 'right',
      cell: (level, place) =>
        level.probability && (
          <NumberInput
            title={`Probability from % of ${nameOf(level)}`}
            value={level.probability.from}
            onChange={(from) => edit((edited) => withProbability(edited, place, { from }), `percent ${place}`)}
          />
        ),
    },
    {
      head: 'Impact from days',
      width: 150,
      align: 'right',
      cell: (level, place) =>
        level.impact && (
          <NumberInput
            title={`Impact from days of ${nameOf(level)}`}
            value={level.impact.scheduleDays}
            onChange={(scheduleDays) => edit((edited) => withImpact(edited, place, { scheduleDays }), `days ${place}`)}
          />
        ),
    },
    {
      head: 'Impact from cost',
      width: 150,
      align: 'right',
      cell: (level, place) =>
        level.impact && (
          <AmountInput
            title={`Impact from cost of ${nameOf(level)}`}
            value={level.impact.cost}
            onChange={(cost) => edit((edited) => withImpact(edited, place, { cost }), `cost ${place}`)}
          />
        ),
    },
  ];
  return <Grid label="Thresholds" columns={columns} rows={levels} />;
}
