/*
 * Lets the planner edit the risk matrix and see at once how the risks spread over it. Both grids
 * are drawn from the same matrix, the left with inputs for the scores and the right with the
 * number of risks in each cell. Edits from the scores, the band limits and the thresholds all pass
 * through the one edit function, which writes to the schedule; the new matrix and counts then
 * follow from the next render.
 */
import { counted } from '../../basics/texts';
import { commitSchedule, commitTyping } from '../../commands/commit-schedule';
import { cellScore, initialsOf, levelNamed, riskHeatMap, riskMatrixOf } from '../../core/checks/risk';
import { changeRiskMatrix, resetRiskMatrix, withScore } from '../../core/edits/risk-matrix';
import type { RiskMatrix, Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { Field, NumberInput } from '../../ui/controls/fields';
import { ToolButton } from '../../ui/controls/tool-button';
import { RiskGrid } from './risk-grid';
import { RiskThresholds } from './risk-thresholds';

/**
 * The first entry of each pair is both the property of the matrix that is read and written and the
 * field name given to edit, so it must match a key of RiskMatrix.
 */
const bands = [
  ['high', 'High from score'],
  ['medium', 'Medium from score'],
] as const;

/** Maintains the scales that risks are scored on, beside a count of the project's risks in each cell. */
export function RiskScoringMatrixDialog({ schedule }: { schedule: Schedule }) {
  const matrix = riskMatrixOf(schedule);
  // The counts are indexed by probability first and impact second, the same order in which
  // RiskGrid calls its cell function. A count of 0 is drawn as an empty cell.
  const { counts, unscored } = riskHeatMap(schedule);
  const probabilityOf = (level: number) => `${matrix.probability[level].label} probability`;
  // The fourth level serves as the example in the help text. A matrix with fewer levels gives an
  // empty text, and the bracketed example is then left out.
  const example = matrix.probability[3]?.label ?? '';
  // The initials are offered in the help text only if levelNamed reads them back as place 3, so a
  // label whose initials lead to another level is not given as an example.
  const initials = initialsOf(example).toUpperCase();
  const impactOf = (level: number) => `${matrix.impact[level].label} impact`;
  // Resetting is offered only while the schedule has a matrix of its own; otherwise the button
  // gets no click handler.
  return (
    <P6DialogFrame title="Risk Scoring Matrix" wide>
      <p className="muted">
        A risk's score is the cell where its probability meets its impact (the worse of schedule and cost). Probability
        can be typed as a label{example && ` (${example})`},{' '}
        {levelNamed(initials, matrix.probability) === 3 && `its initials (${initials}), `}a level (1–
        {matrix.probability.length}) or a percentage. Impact can be a label or a number of days / an amount.
      </p>
      <div className="halves">
        <section className="stack">
          <h3>Scores (click a number to change it)</h3>
          <RiskGrid
            label="Scores"
            matrix={matrix}
            cell={(p, i) => (
              <NumberInput
                title={`Score for ${probabilityOf(p)} and ${impactOf(i)}`}
                value={cellScore(matrix, p, i)}
                onChange={(score) => edit((edited) => withScore(edited, p, i, score), `score ${p}/${i}`)}
              />
            )}
          />
          <div className="risk-bands">
            {bands.map(([band, label]) => (
              <Field key={band} label={label}>
                <NumberInput
                  value={matrix[band]}
                  onChange={(score) => edit((edited) => ({ ...edited, [band]: score }), band)}
                />
              </Field>
            ))}
            <ToolButton
              label="Reset to default"
              onClick={schedule.riskMatrix ? () => commitSchedule(resetRiskMatrix, 'Default risk matrix') : undefined}
            />
          </div>
        </section>
        <section className="stack">
          <h3>Heat map: risks in each cell</h3>
          <RiskGrid
            label="Heat map"
            matrix={matrix}
            cell={(p, i) => <b>{counts[p][i] || ''}</b>}
            titleOf={(p, i) =>
              `${counted(counts[p][i], 'risk')}: ${probabilityOf(p)}, ${impactOf(i)} (score ${cellScore(matrix, p, i)})`
            }
          />
          <p className="muted">
            {counted(schedule.registers?.risks?.length ?? 0, 'risk')}, {unscored} not scored. Rows: probability.
            Columns: impact.
          </p>
        </section>
      </div>
      <section className="stack">
        <h3>Thresholds</h3>
        <RiskThresholds matrix={matrix} edit={edit} />
      </section>
    </P6DialogFrame>
  );
}

/** Takes what is typed into a field of the matrix. */
function edit(change: (matrix: RiskMatrix) => RiskMatrix, field: string): void {
  // The change is applied to the matrix of the schedule at hand, not to the one last drawn. The
  // field name sets one input apart from another: the cell at probability 2 and impact 3 becomes
  // 'Risk matrix score 2/3'.
  commitTyping((schedule) => changeRiskMatrix(schedule, change), 'Risk matrix', `Risk matrix ${field}`);
}
