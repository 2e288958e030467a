import { along } from '../pieces/curves';

/*
 * The numbers that lessons, figures and calculators share. All belong to one project: a 220/33 kV gas-insulated substation
 * on the Gulf coast, which an EPC contractor builds for AED 300 million in 24 months.
 */

/** The least and the largest share of the project, in per cent, that a work package should have. */
export const packageBand = [0.5, 2] as const;

/** What a day of delay costs in AED: in damages to the employer, and to the contractor for staying on site. */
export const dayRates = { damages: 145_000, prolongation: 62_000 };

/** Cumulative planned value of the GIS and equipment in AED million, by month. */
export const plannedValue: [month: number, value: number][] = [
  [9, 36],
  [10, 40],
  [11, 45],
  [12, 51],
  [13, 57.5],
  [14, 64],
  [15, 70],
  [16, 76],
];

/** The month by which the plan reaches a value. */
export function plannedMonth(value: number): number {
  return along(
    plannedValue.map(([month, planned]) => [planned, month]),
    value,
  );
}

/** Where they stand on that curve when their schedule is first judged in time. */
export const earnedScheduleCase = { earned: 41, month: 14, plannedMonths: 24 };

/** The three-point estimate of installing the 220 kV GIS bays, in working days. */
export const bayInstallation = { optimistic: 18, likely: 24, pessimistic: 42 };

interface DelayWindow {
  id: string;
  months: string;
  /** The chain that drove completion in these months. */
  path: [string, string, string];
  /** Days by which each party moved completion. */
  employer: number;
  contractor: number;
}

/** The first eighteen months of the project, analysed for who delayed it. */
export const delayWindows: DelayWindow[] = [
  { id: 'W1', months: 'M1–M4', path: ['Access', 'earthworks', 'foundations'], employer: 41, contractor: 0 },
  { id: 'W2', months: 'M5–M9', path: ['GIS procurement', 'manufacture', 'factory test'], employer: 0, contractor: 40 },
  { id: 'W3', months: 'M10–M14', path: ['New 33 kV bays', 'cable', 'termination'], employer: 55, contractor: 0 },
  {
    id: 'W4',
    months: 'M15–M18',
    path: ['Panel wiring', 'pre-commissioning', 'energisation'],
    employer: 0,
    contractor: 34,
  },
];

interface DcmaCheck {
  name: string;
  limit: string;
  /** It allows no exception. */
  isAbsolute?: true;
}

/** The fourteen checks of the DCMA assessment, in their order. */
export const dcmaChecks: DcmaCheck[] = [
  { name: 'Logic', limit: '≤5%' },
  { name: 'Leads', limit: '0', isAbsolute: true },
  { name: 'Lags', limit: '≤5%' },
  { name: 'FS types', limit: '≥90%' },
  { name: 'Hard constraints', limit: '≤5%' },
  { name: 'High float', limit: '≤5%' },
  { name: 'Negative float', limit: '0', isAbsolute: true },
  { name: 'High duration', limit: '≤5%' },
  { name: 'Invalid dates', limit: '0', isAbsolute: true },
  { name: 'Resources', limit: 'all', isAbsolute: true },
  { name: 'Missed tasks', limit: '≤5%' },
  { name: 'Critical path test', limit: '600d' },
  { name: 'CPLI', limit: '≥0.95' },
  { name: 'BEI', limit: '≥0.95' },
];
