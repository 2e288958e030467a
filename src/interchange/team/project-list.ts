import { aNumberFrom, aText, aTime, orNull, recordOver, type Shape } from '../../basics/shapes';
import type { Time } from '../../basics/time';
import type { Schedule } from '../../core/schedule/schedule';

/** What is known of a stored project without reading it. */
export interface ProjectListEntry extends ProjectSummary {
  id: string;
  /** From 1, raised by every save. */
  version: number;
  /** ISO text. */
  updatedAt: string;
  updatedBy: string | null;
}

export interface ProjectSummary {
  code: string;
  name: string;
  dataDate: Time | null;
}

/** What a list shows of a project, whatever its schedule lacks. */
export function summaryOf({ schedule }: { schedule?: Partial<Schedule> | null }): ProjectSummary {
  return {
    code: aText(schedule?.projectCode) || 'PROJECT',
    name: aText(schedule?.projectName) || 'Untitled',
    dataDate: aTime(schedule?.dataDate) ?? null,
  };
}

export const aVersion = aNumberFrom(1, Number.MAX_SAFE_INTEGER);

const anEntry = recordOver<ProjectListEntry>(
  { id: '', ...summaryOf({}), version: 1, updatedAt: '', updatedBy: null },
  {
    id: aText,
    code: aText,
    name: aText,
    dataDate: orNull(aTime),
    version: aVersion,
    updatedAt: aText,
    updatedBy: orNull(aText),
  },
);

/** An entry from outside. It needs an id; what else it lacks is filled in, so that its project can still be opened. */
export const aProjectListEntry: Shape<ProjectListEntry> = (value) => {
  const entry = anEntry(value);
  return entry?.id ? entry : undefined;
};
