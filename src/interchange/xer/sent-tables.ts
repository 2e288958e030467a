import { eachInSteps, type Steps, stages } from '../../basics/steps';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { textInFile } from '../../core/schedule/xer-text';
import { listRows, writtenLists, type XerExport } from './export-state';

/**
 * The tables of an export as they are kept: with the texts that its file has of them, and with the ids that the records have
 * here. So each is found again when the file comes back, whatever it is called by then. Only the special rows may have texts
 * that a file cannot hold.
 */
export function* sentTables(work: XerExport, projectId: string, special: ReadonlySet<XerRow>): Steps<XerTables> {
  const idsHere = new Map<string, ReadonlyMap<string, string>>();
  if (work.schedule.projectId !== projectId) idsHere.set('proj_id', new Map([[work.schedule.projectId, projectId]]));
  for (const list of writtenLists) {
    const { idField, now, asRead, xerId } = listRows(work, list);
    const added = now.filter(({ id }, place) => id !== asRead[place]?.id && xerId(id) !== id);
    const ids = new Map(added.map(({ id }) => [xerId(id), id]));
    const fields = [idField, `parent_${idField}`, ...(list === 'activities' ? ['fk_id'] : [])];
    if (ids.size > 0) for (const field of fields) idsHere.set(field, ids);
  }
  const asKept = (row: XerRow) => {
    let kept = row;
    const keep = (field: string, text: string) => {
      if (text === row[field]) return;
      if (kept === row) kept = { ...row };
      kept[field] = text;
    };
    if (special.has(row)) for (const field in row) keep(field, textInFile(row[field]));
    for (const [field, ids] of idsHere) if (Object.hasOwn(row, field)) keep(field, ids.get(row[field]) ?? kept[field]);
    return kept;
  };

  // No update asks what links there were.
  const { TASKPRED: _links, ...others } = work.tables;
  const sent: XerTables = {};
  const keeping = stages(Object.values(others).map(({ length }) => length));
  for (const [place, [name, rows]] of Object.entries(others).entries()) {
    sent[name] = [];
    yield* keeping[place](eachInSteps(rows, (row) => sent[name].push(asKept(row))));
  }
  return sent;
}
