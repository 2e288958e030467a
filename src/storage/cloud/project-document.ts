import { aText, isRecord } from '../../basics/shapes';
import { aProjectListEntry, type ProjectListEntry } from '../../interchange/team/project-list';
import { jsonIn } from './folder';

/**
 * What is known of one save. A document and the catalogue cannot be written at once, so the document begins with a
 * stamp of its own save: whoever finds it ahead of the catalogue, also after a crash, still learns its true version.
 */
export interface Save extends ProjectListEntry {
  /** Tells two saves of one version apart. Unknown for what was put into the folder by other means. */
  saveId: string | undefined;
}

/** A project's JSON with the stamp as its first member. It stays a project file that can be opened by itself. */
export function stamped(json: Blob, save: Save): Blob {
  return new Blob([`{"stored":${JSON.stringify(save)},`, json.slice(1)], { type: 'application/json' });
}

/** The stamp of a document, without reading the rest. The copy of another project's file has none of its own. */
export async function stampOf(document: Blob, id: string): Promise<Save | undefined> {
  const text = stampPattern.exec(await document.slice(0, stampRoom).text())?.[1];
  const json = text && (await jsonIn(new Blob([text])));
  return isRecord(json) && json.id === id ? saveOf(json, id) : undefined;
}

/** A save from outside, with defaults for all that is missing or damaged. */
export function saveOf(value: unknown, id: string): Save {
  const fields = isRecord(value) ? value : {};
  return { ...aProjectListEntry({ ...fields, id })!, saveId: aText(fields.saveId) };
}

/** The save that a document holds, from its stamp and from the catalogue's entry, which must have been read first. */
export function heldSave(id: string, stamp: Save | undefined, listed: Save | undefined): Save {
  if (!listed) return stamp ?? saveOf({}, id);
  if (stamp?.saveId === listed.saveId) return listed;
  if (stamp && (stamp.version > listed.version || listed.saveId === undefined)) {
    return { ...stamp, version: Math.max(stamp.version, listed.version) };
  }
  // Something has taken the place of the listed save, such as an older state restored in the drive.
  // It counts as a new version, so that whoever holds the listed one is stopped.
  const { code, name, dataDate } = listed;
  return { ...(stamp ?? saveOf({ code, name, dataDate }, id)), version: listed.version + 1 };
}

const stampRoom = 65_536;
const stampPattern = /^\{"stored":(\{(?:[^"}]|"(?:[^"\\]|\\.)*")*\})/;
