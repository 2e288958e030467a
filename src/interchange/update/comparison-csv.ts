/*
 * Turns a schedule comparison into CSV text, handed to a callback part by part while the generator
 * yields between batches. The header goes first, then an optional note, then added, deleted and
 * changed activities and relationships. Every row has six cells, so the parts line up once joined
 * in the order they came.
 */
import { inBatches, type Steps, stages } from '../../basics/steps';
import { inertText, toCsv } from '../csv';
import type { RelationshipChange } from './compare-relationships';
import type { ChangedActivity, ComparedActivity, ComparedField, ScheduleComparison } from './compare-schedules';

/** The fields whose texts come from the other party as they are. The others hold texts such as "-2d". */
const nameFields: ReadonlySet<ComparedField> = new Set(['Activity ID', 'Activity Name', 'WBS', 'Calendar'] as const);

/** A whole comparison as a table for spreadsheets. Each step hands on the next part of the text. */
export function* writeClaimDiggerCsvInSteps(
  { added, deleted, changed, relationships = [], unknown }: ScheduleComparison,
  onPart: (text: string) => void,
): Steps {
  const table = (rows: string[][]) => toCsv(rows, () => true);
  onPart(table([['Type', 'Activity ID', 'Activity Name', 'Field', 'Base', 'Current']]));
  if (unknown) onPart(`\r\n${table([['Note', '', unknown, '', '', '']])}`);
  // A changed activity counts fivefold since it can give several rows: 10 added, 4 changed and 6
  // relationships weigh 10, 0, 20 and 6.
  const [first, second, third, fourth] = stages([
    added.length,
    deleted.length,
    5 * changed.length,
    relationships.length,
  ]);
  function write<Item>(items: readonly Item[], rowsOf: (item: Item) => string[][]): Steps {
    // The line break leads each part, so the text ends without one.
    return inBatches(items, (batch) => onPart(`\r\n${table(batch.flatMap(rowsOf))}`));
  }
  yield* first(write(added, (activity) => [['Activity added', ...nameCells(activity), '', '', '']]));
  yield* second(write(deleted, (activity) => [['Activity deleted', ...nameCells(activity), '', '', '']]));
  yield* third(write(changed, changedRows));
  yield* fourth(write(relationships, (change) => [relationshipRow(change)]));
}

/**
 * One row per changed field: three changes repeat the code and name three times.
 */
function changedRows(activity: ChangedActivity): string[][] {
  return activity.changes.map(({ field, before, after }) => {
    const texts = nameFields.has(field) ? [inertText(before), inertText(after)] : [before, after];
    return ['Activity changed', ...nameCells(activity), field, ...texts];
  });
}

function relationshipRow({ kind, pred, succ, before, after }: RelationshipChange): string[] {
  return [`Relationship ${kind}`, inertText(`${pred} → ${succ}`), '', '', before, after];
}

/**
 * A missing name still fills its cell, or later columns would shift left.
 */
function nameCells({ code, name = '' }: ComparedActivity): string[] {
  return [inertText(code), inertText(name)];
}
