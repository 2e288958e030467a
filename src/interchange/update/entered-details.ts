import { textOf } from '../../basics/keyed-texts';
import { resultOf } from '../../basics/steps';
import { haveSame } from '../../basics/unchanged';
import type { Activity, ActivityPatch, ActivityStep } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';
import { nonEmpty } from '../values';
import { readNotebooks, stepReader } from '../xer/read-activities';
import { xerSourceOf } from '../xer/write-schedule';

/*
 * Steps and notebooks are written both here and in P6. What was entered here stays, unless the newer XER file says
 * something else than the older one did: then it was changed in P6, and the file holds.
 */

/** Gives the steps and the notebook of an activity after an update, from the open project's and the newer file's. */
export function settledDetails(open: Schedule): (mine: Activity, now: Activity) => ActivityPatch {
  const older = xerSourceOf(open) ?? {};
  const olderSteps = stepReader(older);
  const olderNotebooks = resultOf(readNotebooks(older));
  return (mine, now) => ({
    steps: settledSteps(olderSteps(mine.id), now.steps, mine.steps),
    notebook: settledNotebook(olderNotebooks.get(mine.id), now.notebook, mine.notebook),
  });
}

/** The steps of an activity are one list, but those that were added here stay in any case. */
function settledSteps(
  before: ActivityStep[] = [],
  now: ActivityStep[] = [],
  mine: ActivityStep[] = [],
): ActivityStep[] | undefined {
  if (haveSame(['name', 'weight', 'pct'], before, now)) return nonEmpty(mine);
  const ids = new Set(before.map(({ id }) => id));
  // Another database gives other ids, as P6 does to the steps that it got from here.
  const names = new Set([...before, ...now].map(({ name }) => name));
  return nonEmpty([...now, ...mine.filter(({ id, name }) => !ids.has(id) && !names.has(name))]);
}

function settledNotebook(
  before: ReadonlyMap<string, string> | undefined,
  now: Activity['notebook'],
  mine: Activity['notebook'],
): Activity['notebook'] {
  if (!now && !mine) return undefined;
  const texts = Object.keys({ ...now, ...mine }).map((topic) => {
    const text = textOf(now, topic);
    return [topic, text === (before?.get(topic) ?? '') ? textOf(mine, topic) : text];
  });
  const found = nonEmpty(texts.filter(([, text]) => text !== ''));
  return found && Object.fromEntries(found);
}
