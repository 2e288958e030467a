import { makeId } from '../basics/ids';
import type { XerTables } from '../core/schedule/schedule';
import { type ProjectFile, projectFileOf } from '../interchange/project-file';
import { rowsOf } from '../interchange/xer/rows';
import { headerTable } from '../interchange/xer/tables';
import type { OnProgress } from './backend';
import { packJson, unpackJson } from './large-json';

/** A project as the databases of the browser keep it. Its XER tables, which no edit changes, stand apart. */
export interface PackedProject<Bytes = ArrayBuffer> {
  body: Bytes;
  tables: PackedTables<Bytes> | null;
}

interface PackedTables<Bytes = ArrayBuffer> {
  /** The same id means the same tables. */
  id: string;
  bytes: Bytes;
  /** What they hold beside those of the file. It tells whether a schedule can be understood without the others. */
  header?: XerTables;
}

/** The tables are the larger half of a project, and are packed only once. */
const knownTables = new WeakMap<XerTables, PackedTables>();

/** Packs a project in short steps. An error that `onProgress` throws ends the work. */
export async function packProject(project: ProjectFile, onProgress?: OnProgress): Promise<PackedProject> {
  const { schedule } = project;
  if (!schedule?.sourceXer) return { body: await packJson(project, onProgress), tables: null };

  const { sourceXer } = schedule;
  const [onTables, onBody] = divided(onProgress, knownTables.has(sourceXer) ? 0 : tablesShare);
  if (!knownTables.has(sourceXer)) {
    knownTables.set(sourceXer, { id: makeId('tables'), bytes: await packJson(sourceXer, onTables) });
  }
  const body = await packJson({ ...project, schedule: { ...schedule, sourceXer: null } }, onBody);
  const header = { [headerTable]: rowsOf(sourceXer, headerTable) };
  return { body, tables: { ...knownTables.get(sourceXer)!, header } };
}

/** The project that was packed, read in short steps. Throws a sentence when it is damaged. */
export async function unpackProject({ body, tables }: PackedProject, onProgress?: OnProgress): Promise<ProjectFile> {
  const [onTables, onBody] = divided(onProgress, tables ? tablesShare : 0);
  const sourceXer = tables && ((await unpackJson(tables.bytes, onTables).catch(damaged)) as XerTables);
  const project = projectFileOf(await unpackJson(body, onBody).catch(damaged));
  if (!sourceXer || !project.schedule) return project;
  knownTables.set(sourceXer, tables);
  return { ...project, schedule: { ...project.schedule, sourceXer } };
}

/** Of the work on a project with tables. */
const tablesShare = 0.6;

/** For the two parts of a work, of which the first is a share of the whole. */
function divided(onProgress: OnProgress | undefined, first: number): [OnProgress, OnProgress] {
  return [(share) => onProgress?.(share * first), (share) => onProgress?.(first + share * (1 - first))];
}

/** Tells of a copy that cannot be read. */
export function damaged(cause: unknown): never {
  throw new Error('The copy in this browser is damaged.', { cause });
}
