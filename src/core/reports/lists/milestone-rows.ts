import type { Time } from '../../../basics/time';
import { type Activity, isMilestone } from '../../schedule/activity';
import { dayHours, hoursAsDays } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import type { ColorTone } from '../chart-colors';
import { isOpen, milestoneBaselineDate, milestoneDate } from './activity-tests';
import { daysLate } from './list-days';

type MilestoneState = 'achieved' | 'achieved-late' | 'on-track' | 'at-risk' | 'late';

/** How a state is shown; the mark tells it without colour. */
export const milestoneStates: Readonly<Record<MilestoneState, { label: string; tone: ColorTone; mark: string }>> = {
  achieved: { label: 'Achieved', tone: 'good', mark: '✓' },
  'achieved-late': { label: 'Achieved late', tone: 'warning', mark: '✓' },
  'on-track': { label: 'On track', tone: 'good', mark: '●' },
  'at-risk': { label: 'At risk', tone: 'warning', mark: '▲' },
  late: { label: 'Late', tone: 'critical', mark: '■' },
};

export interface MilestoneRow {
  id: string;
  code: string;
  name: string;
  baseline: Time | null;
  forecast: Time | null;
  varianceDays: number | null;
  totalFloatDays: number | null;
  state: MilestoneState;
}

export interface MilestoneOptions {
  /** With less float, in days, a milestone is at risk. */
  riskFloatDays?: number | undefined;
  /** Achieved ones are listed too. */
  showDone?: boolean | undefined;
}

/** The float below which a milestone is at risk, in days. */
export const usualRiskFloatDays = 5;

/** The milestones of a project by the date that is forecast; those without one come last. */
export function milestoneRows(schedule: Schedule, options: MilestoneOptions = {}): MilestoneRow[] {
  const { riskFloatDays = usualRiskFloatDays, showDone = false } = options;
  const rows = schedule.activities
    .filter((activity) => isMilestone(activity) && (showDone || isOpen(activity)))
    .map((activity): MilestoneRow => {
      const baseline = milestoneBaselineDate(activity);
      const forecast = milestoneDate(activity);
      const varianceDays = daysLate(forecast, baseline);
      const totalFloatDays = hoursAsDays(activity.totalFloatHours, dayHours(schedule, activity), 1);
      const state = stateOf(activity, varianceDays ?? 0, totalFloatDays, riskFloatDays);
      const { id, code, name } = activity;
      return { id, code, name, baseline, forecast, varianceDays, totalFloatDays, state };
    });
  const dateOf = ({ forecast }: MilestoneRow) => forecast ?? Number.MAX_VALUE;
  return rows.sort((a, b) => dateOf(a) - dateOf(b));
}

function stateOf(activity: Activity, late: number, float: number | null, riskFloat: number): MilestoneState {
  if (!isOpen(activity)) return late > 0 ? 'achieved-late' : 'achieved';
  if (late > 0) return 'late';
  return float !== null && float < riskFloat ? 'at-risk' : 'on-track';
}
