/*
 * Turns copied activities into JSON for the clipboard and builds them up again from such a text.
 * On the way back the lists are opened like a stored schedule, with WBS elements made up from the
 * names that came along. What refers to activities is then held against those that came out, and
 * an outline's rows against its own elements. A failure at any point ends in one message.
 */
import { each } from '../basics/grouping';
import { aFlag, aNumberFrom, aText, isRecord, listOf, oneOf, orNull, recordOf } from '../basics/shapes';
import type { Steps } from '../basics/steps';
import type { ActivityClipboard, CopiedSummary } from '../core/edits/activity-sets';
import { recordLists, recordsOf } from '../core/edits/copied-records';
import { type PlaceNamings, placeLists } from '../core/edits/namesakes';
import type { RowRef } from '../core/edits/row-places';
import { openStoredScheduleInSteps } from './stored-schedule';

/** The name under which the system's clipboard has copied activities, beside their text for spreadsheets. */
export const activitiesFormat = 'application/x-vantrel-activities';

/** Activities as a text for the clipboard. */
export function writeCopiedActivities(copied: ActivityClipboard): string {
  return JSON.stringify(copied);
}

/** The activities in such a text, which any web page can write, read in short steps. Throws when they are damaged. */
export function* readCopiedActivities(text: string): Steps<ActivityClipboard> {
  try {
    // The generator is run inside the try, so an error in a late step is caught like one from
    // JSON.parse. Handing it back without `yield*` would let such errors past the catch.
    return yield* soundCopy(JSON.parse(text));
  } catch {
    throw new Error('what was copied is damaged. Copy it again.');
  }
}

function* soundCopy(copied: Partial<Record<keyof ActivityClipboard, unknown>>): Steps<ActivityClipboard> {
  // The exclamation mark checks nothing. Should no namings come out, `namings.wbs` below throws,
  // and the caller turns that into its message.
  const namings = aNamings(copied.namings)!;
  const schedule = yield* openStoredScheduleInSteps({
    activities: copied.activities,
    relationships: copied.relationships,
    assignments: copied.assignments,
    registers: { expenses: copied.expenses ?? [] },
    udfDefs: copied.udfDefs,
    wbs: namings.wbs.map((node) => ({ ...node, seq: 0 })),
    ...Object.fromEntries(recordLists.map((list) => [list, copied[list] ?? onlyNamed(copied.namings, list)])),
  });
  const { activities, relationships, assignments, registers, udfDefs } = schedule;
  const outline = anOutline(copied.outline);
  const known = {
    activity: new Set(activities.map(({ id }) => id)),
    wbs: new Set(outline?.wbs.map(({ id }) => id)),
  };
  // A relationship stays if one of its ends was copied: with A alone copied, A to B stays and B to
  // C goes. The outline's key is left out altogether when there is none.
  return {
    activities,
    relationships: relationships.filter(
      ({ predecessorId, successorId }) => known.activity.has(predecessorId) || known.activity.has(successorId),
    ),
    assignments,
    expenses: registers!.expenses!.filter(({ activityId }) => known.activity.has(activityId ?? '')),
    namings,
    ...recordsOf(schedule),
    hasInitials: aFlag(copied.hasInitials),
    udfDefs: udfDefs ?? [],
    from: aText(copied.from),
    isCut: aFlag(copied.isCut),
    ...(outline && { outline: { ...outline, rows: outline.rows.filter(({ kind, id }) => known[kind].has(id)) } }),
  };
}

/** What earlier builds have told of resources and the like: no more than their names. */
function onlyNamed(namings: unknown, list: string): unknown {
  const named = isRecord(namings) ? (listOf(aNaming)(namings[list]) ?? []) : [];
  // The defaults stand first, so that a code in the naming replaces the empty one.
  return named.map((record) => ({ code: '', values: [], ...record }));
}

const aNaming = recordOf<PlaceNamings['wbs'][number]>({ id: aText, code: aText, name: aText }, ['id']);
const aNamings = recordOf<PlaceNamings>(each(listOf(aNaming), ...placeLists), placeLists);

/**
 * The kind of a row is held to the two keys of `known` in `soundCopy`, where another kind would
 * find no set.
 */
const anOutline = recordOf<NonNullable<ActivityClipboard['outline']>>(
  {
    wbs: listOf(
      recordOf<CopiedSummary>(
        { id: aText, parentId: orNull(aText), code: aText, name: aText, seq: aNumberFrom(-Infinity, Infinity) },
        ['id', 'parentId', 'code', 'name', 'seq'],
      ),
    ),
    rows: listOf(recordOf<RowRef>({ kind: oneOf(['activity', 'wbs']), id: aText }, ['kind', 'id'])),
  },
  ['wbs', 'rows'],
);
