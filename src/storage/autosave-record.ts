import type { DBSchema } from 'idb';
import { makeId } from '../basics/ids';
import { aFlag, aNumberFrom, aText, oneOf, orNull, recordOf, type Shape } from '../basics/shapes';
import type { StoredCopy } from '../core/schedule/schedule';
import { type ProjectFile, projectFileFormat, projectFileVersion } from '../interchange/project-file';
import { storedCopies } from '../interchange/stored-copies';
import type { OnProgress } from './backend';
import { browserDatabase } from './browser-database';
import { type PackedProject, packProject } from './packed-project';

/** What joins an autosaved project to the places that store projects. Earlier builds did not keep it. */
export interface StorageTies {
  /** The stored versions that it goes on from. */
  copies?: readonly StoredCopy[];
  /** Whether it holds work that no place has stored. */
  isUnsaved?: boolean;
}

/** What can be told of an autosaved project without unpacking it. */
interface Heading extends StorageTies, Pick<ProjectFile, 'format' | 'version' | 'savedAt' | 'modelFileName'> {
  /** Tells this record from those that take its place. */
  id: string;
  projectCode: string;
  linkCount: number;
}

/** An autosaved project. It is all in memory, so it can be unpacked whatever has been stored since. */
export interface Autosave extends Heading {
  packed: PackedProject;
}

/** The XER tables stand under their id beside the record. */
interface AutosaveRecord extends Heading {
  body: ArrayBuffer;
  tablesId: string | null;
}

interface Stores extends DBSchema {
  autosave: { key: string; value: AutosaveRecord | ArrayBuffer };
}

const inDatabase = browserDatabase<Stores>('vantrel', ['autosave']);
const recordKey = 'current';

/**
 * Replaces the one record that all tabs share, as a whole or not at all, and tells its id. Tables that are there already
 * stay.
 */
export async function saveAutosave(project: ProjectFile, ties: StorageTies, onProgress?: OnProgress): Promise<string> {
  const { body, tables } = await packProject(project, onProgress);
  const record: AutosaveRecord = { ...headingOf(project), ...ties, body, tablesId: tables?.id ?? null };
  await inDatabase(async (database) => {
    const { store, done } = database.transaction('autosave', 'readwrite', { durability: 'strict' });
    // Another tab may have put its own tables in the place of ours.
    const keys = await store.getAllKeys();
    await Promise.all([
      tables && !keys.includes(tables.id) && store.put(tables.bytes, tables.id),
      store.put(record, recordKey),
      ...keys.filter((key) => key !== recordKey && key !== tables?.id).map((key) => store.delete(key)),
      done,
    ]);
  });
  return record.id;
}

/** Gives an autosaved project other ties, without packing it again, unless another one has taken its place. */
export function retieAutosave(id: string, ties: StorageTies): Promise<void> {
  return inDatabase(async (database) => {
    const { store, done } = database.transaction('autosave', 'readwrite', { durability: 'strict' });
    const stored = anAutosaveRecord(await store.get(recordKey));
    await Promise.all([stored?.id === id && store.put({ ...stored, ...ties }, recordKey), done]);
  });
}

/** The autosaved project, still packed; null when there is none that this application can read. */
export function loadAutosave(): Promise<Autosave | null> {
  return inDatabase(async (database) => {
    const { store } = database.transaction('autosave');
    const record = anAutosaveRecord(await store.get(recordKey));
    if (!record) return null;
    const { body, tablesId, ...heading } = record;
    if (tablesId === null) return { ...heading, packed: { body, tables: null } };
    const bytes = someBytes(await store.get(tablesId));
    return bytes ? { ...heading, packed: { body, tables: { id: tablesId, bytes } } } : null;
  }).catch(() => null);
}

/** Deletes an autosaved project, unless newer work of this tab or of another has taken its place. */
export function clearAutosave({ id }: Autosave): Promise<void> {
  return inDatabase(async (database) => {
    const { store, done } = database.transaction('autosave', 'readwrite');
    const stored = anAutosaveRecord(await store.get(recordKey));
    await Promise.all([stored?.id === id && store.clear(), done]);
  }).catch(() => {});
}

function headingOf({ format, version, savedAt, modelFileName, schedule, links }: ProjectFile): Heading {
  const projectCode = schedule?.projectCode ?? '';
  return { id: makeId('autosave'), format, version, savedAt, modelFileName, projectCode, linkCount: links.length };
}

const someBytes: Shape<ArrayBuffer> = (value) => (value instanceof ArrayBuffer ? value : undefined);

const anAutosaveRecord = recordOf<AutosaveRecord>(
  {
    copies: storedCopies,
    isUnsaved: aFlag,
    id: aText,
    format: oneOf([projectFileFormat]),
    version: aNumberFrom(0, projectFileVersion),
    savedAt: aText,
    modelFileName: orNull(aText),
    projectCode: aText,
    linkCount: aNumberFrom(0, Number.MAX_SAFE_INTEGER),
    body: someBytes,
    tablesId: orNull(aText),
  },
  ['id', 'format', 'version', 'savedAt', 'modelFileName', 'projectCode', 'linkCount', 'body', 'tablesId'],
);
