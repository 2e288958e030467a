import { entryOf } from '../../../basics/grouping';
import { textOf } from '../../../basics/keyed-texts';
import { sum } from '../../../basics/numbers';
import { compareNatural, compareText } from '../../../basics/texts';
import { earliest, latest } from '../../../basics/time';
import { parseIdName } from '../eps-path';
import type { TrackingRow } from './summarize-project';

/** By nothing, by the top node of the enterprise structure, or by the values of a project code type. */
export type TrackingGroup = 'none' | 'eps' | `pcode:${string}`;

/** A project that may only be listed: its band then comes to the same without it. */
export interface TrackedProject extends TrackingRow {
  isOutsideSums?: boolean;
}

/** Projects that stand together, with what they come to. */
export interface TrackingBand {
  key: string;
  label: string;
  projects: readonly TrackedProject[];
  total: BandTotal;
}

type BandTotal = Pick<TrackingRow, 'start' | 'finish' | 'bac' | 'ac' | 'eac' | 'activities' | 'critical' | 'earnedPct'>;

type Codes = Readonly<Record<string, string>>;

const codePrefix = 'pcode:';

export function groupByCode(type: string): TrackingGroup {
  return `${codePrefix}${type}`;
}

/** The project code type that a setting groups by; undefined when it groups by something else. */
export function groupedCodeType(group: TrackingGroup): string | undefined {
  return group.startsWith(codePrefix) ? group.slice(codePrefix.length) : undefined;
}

/** The projects in their bands, both sorted. */
export function groupTrackingRows(
  rows: readonly TrackedProject[],
  group: TrackingGroup,
  codesOf: (projectId: string) => Codes | undefined,
): TrackingBand[] {
  const bands = new Map<string, { key: string; label: string; projects: TrackedProject[] }>();
  for (const row of rows) {
    const { key, label } = bandOf(row, group, codesOf);
    entryOf(bands, key, () => ({ key, label, projects: [] })).projects.push(row);
  }
  return [...bands.values()]
    .map(({ projects, ...band }) => ({
      ...band,
      projects: projects.sort((a, b) => compareNatural(a.code, b.code)),
      total: totalOf(projects.filter(({ isOutsideSums }) => !isOutsideSums)),
    }))
    .sort((a, b) => compareText(a.label, b.label));
}

function bandOf({ id, eps }: TrackingRow, group: TrackingGroup, codesOf: (projectId: string) => Codes | undefined) {
  if (group === 'eps') {
    if (eps.length === 0) return { key: '', label: '(no EPS)' };
    const node = parseIdName(eps[0]);
    return { key: node.id, label: node.name };
  }
  const type = groupedCodeType(group);
  if (type === undefined) return { key: 'all', label: 'All projects' };
  const value = textOf(codesOf(id), type);
  return { key: value, label: value || '(no code)' };
}

function totalOf(projects: readonly TrackingRow[]): BandTotal {
  const sumOf = (figure: (row: TrackingRow) => number) => sum(projects.map(figure));
  const bac = sumOf((row) => row.bac);
  return {
    start: earliest(projects.map(({ start }) => start)),
    finish: latest(projects.map(({ finish }) => finish)),
    bac,
    ac: sumOf(({ ac }) => ac),
    eac: sumOf(({ eac }) => eac),
    activities: sumOf(({ activities }) => activities),
    critical: sumOf(({ critical }) => critical),
    // A large project says more about its band than a small one.
    earnedPct: bac === 0 ? null : sumOf((row) => (row.earnedPct ?? 0) * row.bac) / bac,
  };
}
