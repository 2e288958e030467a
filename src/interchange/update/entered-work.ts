import { textOf } from '../../basics/keyed-texts';
import { withPriceLevel } from '../../core/cost/rates';
import { mapActivities, withPatch } from '../../core/edits/change-activities';
import { withMaxUnits, withRepeatedRates } from '../../core/edits/dated-rates';
import type { Activity } from '../../core/schedule/activity';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { compact, nonEmpty } from '../values';
import { counterparts } from './counterparts';
import { settledDetails } from './entered-details';
import type { Renames } from './renames';

/*
 * What planners say here of activities and resources. It stays where the newer file has no place for it; where it has one,
 * the file holds.
 */

/** Fields of activities that are not read from P6. */
const notFromP6 = [
  'durationType',
  'secondaryConstraint',
  'taskMode',
  'inactive',
  'deadline',
  'priority',
  'estimated',
  'effortDriven',
  'hideBar',
  'onTimeline',
  'splits',
] as const;

/** Connections to P6 read less than its files hold. */
const notFromConnections = [...notFromP6, 'steps', 'notebook'] as const;

const notFromMsp = [
  'pctType',
  'physicalPercent',
  'levelingPriority',
  'secondaryConstraint',
  'expectedFinish',
  'suspendDate',
  'resumeDate',
  'steps',
  'notebook',
  'onTimeline',
  'splits',
] as const;

interface Issues {
  open: Schedule;
  imported: Schedule;
  /** What P6 knew of the open project when that was read; absent when the newer file is no XER file. */
  older: Partial<Schedule> | undefined;
  to: Renames;
}

export function withEnteredWork(updated: Schedule, { open, imported, older, to }: Issues): Schedule {
  const { sourceFormat } = imported;
  const fields = sourceFormat === 'mspdi' ? notFromMsp : sourceFormat === 'xer' ? notFromP6 : notFromConnections;
  const codeTypes = onlyHere(open.codeTypes, imported.codeTypes, older?.codeTypes);
  const userFields = onlyHere(open.udfDefs, imported.udfDefs, older?.udfDefs);

  const earlier = counterparts(updated, open);
  const detailsOf = older && settledDetails(open);
  const withOwn = (activity: Activity) => {
    const mine = earlier.get(activity.id);
    if (!mine) return activity;
    const missing = fields.filter((field) => activity[field] == null && mine[field] != null);
    const ownFields = textsUnder(userFields, mine.userFields);
    return withPatch(activity, {
      ...Object.fromEntries(missing.map((field) => [field, mine[field]])),
      ...detailsOf?.(mine, activity),
      ...(sourceFormat !== 'mspdi' && ownNotes(mine, activity)),
      codes: { ...textsUnder(codeTypes, mine.codes), ...activity.codes },
      ...(ownFields && { userFields: { ...ownFields, ...activity.userFields } }),
    });
  };
  return compact<Schedule>({
    ...mapActivities(updated, withOwn),
    codeTypes: nonEmpty([...(imported.codeTypes ?? []), ...codeTypes]),
    // An XER file holds all that is known of resources.
    resources: older ? updated.resources : enteredResources(updated, open, to),
  });
}

interface Named {
  name: string;
}

/** The records that were made here: neither issue has them. */
function onlyHere<Item extends Named>(own: Item[] = [], ...issues: (Named[] | undefined)[]): Item[] {
  const known = new Set(issues.flatMap((records = []) => records.map(({ name }) => name)));
  return own.filter(({ name }) => !known.has(name));
}

/** Those of some texts that stand under the names of records; undefined when none does. */
function textsUnder(records: readonly Named[], texts: Record<string, string> | undefined) {
  const found = records.flatMap(({ name }) => (textOf(texts, name) ? [[name, textOf(texts, name)]] : []));
  return found.length > 0 ? (Object.fromEntries(found) as Record<string, string>) : undefined;
}

/** An export puts notes into the notebook, where they come back from P6. */
function ownNotes({ notes = '' }: Activity, { notebook }: Activity): Pick<Activity, 'notes'> | null {
  return notes && !textOf(notebook, 'Notes').includes(notes.trim()) ? { notes } : null;
}

function enteredResources({ resources, sourceFormat }: Schedule, open: Schedule, to: Renames): Resource[] {
  const earlier = new Map(open.resources.map((resource) => [to.resource(resource.id), resource]));
  return resources.map((resource) => {
    const mine = earlier.get(resource.id);
    if (!mine) return resource;
    const isSameKind = (resource.type === 'material') === (mine.type === 'material');
    const roleIds = mine.roleIds?.flatMap((id) => to.role(id) ?? []);
    return compact<Resource>({
      ...resource,
      ...(sourceFormat === 'mspdi' && isSameKind && notInMsp(mine, resource)),
      codes: resource.codes ?? mine.codes,
      roleIds: resource.roleIds ?? roleIds,
    });
  });
}

/** Microsoft Project knows no machines, no shifts, and in its files only the current price. */
function notInMsp(mine: Resource, { pricePerUnit, maxUnitsPerHour }: Resource) {
  const current = withMaxUnits(withPriceLevel(mine, 0, pricePerUnit), maxUnitsPerHour ?? null);
  const { type, rates, shiftId, prices } = withRepeatedRates(mine, current);
  return { type, rates, shiftId, prices };
}
