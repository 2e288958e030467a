/*
 * Turns the steps and notebooks of activities into rows of an XER file, changing the tables it is
 * given in place. Both writers pair what each activity holds now with what was read for it, so
 * that the row helpers can tell edits from what stays.
 */
import { textOf } from '../../basics/keyed-texts';
import { sameJson } from '../../basics/unchanged';
import type { Activity } from '../../core/schedule/activity';
import { rowsOf } from '../../core/schedule/xer-source';
import type { XerExport } from './export-state';
import { memoTopics, topicName } from './read-activities';
import { KeyedRows, replaceXerRows, replaceXerTexts } from './row-edits';
import { formatXerAmount, formatXerFlag, memoHtml, numberOf } from './rows';

export function writeSteps({ tables, schedule, tasks }: XerExport): void {
  // The highest place in the whole table, not per activity; 0 when there are no rows. New steps
  // are numbered from here, so they come after those already read.
  const last = rowsOf(tables, 'TASKPROC').reduce((most, row) => Math.max(most, numberOf(row, 'seq_num')), 0);
  const now = [];
  const asRead = [];
  for (const task of tasks) {
    const steps = task.activity.steps ?? [];
    const readSteps = task.asRead?.steps ?? [];
    // An activity with the same steps as before adds to neither list, so this call names none of
    // its rows.
    if (sameJson(task.activity.steps, task.asRead?.steps)) continue;
    const ids = steps.map(({ id }) => id);
    const readIds = readSteps.map(({ id }) => id);
    // Those that were read keep their places, as long as they follow each other as before and new ones come after them.
    const kept = readIds.filter((id) => ids.includes(id));
    const keepsOrder = kept.length > 0 && sameJson(kept, ids.slice(0, kept.length));
    const placeOf = (index: number) => {
      // Without the old order the steps are numbered afresh: 80 and 81 turned round get 10 for 81
      // and 20 for 80.
      if (!keepsOrder) return 10 * (index + 1);
      // Null keeps the old seq_num. With a highest place of 20 and one step kept, a new second
      // step gets 20 + 20 = 40.
      return index < kept.length ? null : last + 10 * (index + 1);
    };
    // The steps of a copied activity have the ids of the original's.
    const idOf = (id: string, index: number) => (readIds.includes(id) ? id : `${task.id}/${index}`);
    now.push(
      ...steps.map((step, index) => ({
        ...step,
        id: idOf(step.id, index),
        taskId: task.id,
        place: placeOf(index),
      })),
    );
    asRead.push(...readSteps.map((step) => ({ ...step, taskId: task.id, place: null })));
  }
  replaceXerRows(tables, {
    table: 'TASKPROC',
    idField: 'proc_id',
    now,
    asRead,
    fields: ({ taskId, place, name, weight, pct }, old) => ({
      task_id: taskId,
      proj_id: schedule.projectId,
      seq_num: place === null ? (old?.seq_num ?? '') : String(place),
      proc_name: name,
      proc_wt: formatXerAmount(weight),
      complete_pct: formatXerAmount(pct),
      complete_flag: formatXerFlag(pct >= 100),
    }),
  });
}

/** A memo that was not edited keeps its fonts, tables and pictures. */
export function writeNotebooks({ tables, schedule, tasks }: XerExport): void {
  const owners = tasks.map(({ id, activity, asRead }) => ({ id, now: topicsOf(activity), asRead: asRead?.notebook }));
  const topics = new KeyedRows(tables, { table: 'MEMOTYPE', idField: 'memo_type_id', keyOf: topicName });
  const defaults = { eps_flag: 'N', proj_flag: 'N', wbs_flag: 'Y', task_flag: 'Y', seq_num: '0' };
  replaceXerTexts(tables, {
    table: 'TASKMEMO',
    ownerField: 'task_id',
    idField: 'memo_id',
    owners,
    nameOf: memoTopics(tables),
    fields: (topic, text) => ({
      memo_type_id: (topics.find(topic) ?? topics.put(topic, { memo_type: topic }, { defaults })).memo_type_id,
      task_memo: memoHtml(text),
    }),
    defaults: { proj_id: schedule.projectId },
  });
}

/** The notebook of an activity, with its notes under the topic "Notes". */
function topicsOf({ notebook, notes }: Activity): Activity['notebook'] {
  // Without notes the notebook goes on unchanged, undefined included; otherwise a copy is made, so
  // the activity itself is not altered.
  if (!notes) return notebook;
  const topic = textOf(notebook, 'Notes');
  return { ...notebook, Notes: topic ? `${topic}\n\n${notes}` : notes };
}
