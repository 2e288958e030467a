/*
 * Draws a risk's score and its coloured level for register cells, both computed anew from the risk
 * matrix on each render.
 */
import { riskMatrixOf, scoreRisk } from '../../core/checks/risk';
import type { RegisterRow, Schedule } from '../../core/schedule/schedule';
import './risks.css';

interface RiskProps {
  schedule: Schedule;
  risk: RegisterRow;
}

export function RiskScore({ schedule, risk }: RiskProps) {
  return scoreRisk(risk, riskMatrixOf(schedule, risk)).score;
}

export function RiskLevel({ schedule, risk }: RiskProps) {
  const { band } = scoreRisk(risk, riskMatrixOf(schedule, risk));
  // Without a band there is neither a colour class nor a name to look up.
  if (!band) return <span className="muted">not scored</span>;
  return <span className={`risk-level painted ${band}`}>{bandNames[band]}</span>;
}

const bandNames = { high: 'High', medium: 'Medium', low: 'Low' };
