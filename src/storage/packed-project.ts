import { makeId } from '../basics/ids';
import { rememberedTogether } from '../basics/remembered';
import type { XerTables } from '../core/schedule/schedule';
import { type FileTables, fileTablesOf, rowsOf, withoutFileTables } from '../core/schedule/xer-source';
import { type ProjectFile, projectFileOf } from '../interchange/project-file';
import { headerTable } from '../interchange/xer/tables';
import type { OnProgress } from './backend';
import { packJson, unpackJson } from './large-json';

/** A project as the databases of the browser keep it. The tables of its files, which no edit changes, stand apart. */
export interface PackedProject<Bytes = ArrayBuffer> {
  body: Bytes;
  tables: PackedTables<Bytes> | null;
}

interface PackedTables<Bytes = ArrayBuffer> {
  /** The same id means the same tables. */
  id: string;
  bytes: Bytes;
  /** What they hold beside those of the file that it came from. It tells whether a schedule can be understood without them. */
  header?: XerTables;
}

/** The tables are the larger half of a project, and are packed only once. */
const known = rememberedTogether((..._tables: XerTables[]): { packed?: PackedTables } => ({}));

/** Packs a project in short steps. An error that `onProgress` throws ends the work. */
export async function packProject(project: ProjectFile, onProgress?: OnProgress): Promise<PackedProject> {
  const { schedule } = project;
  const fileTables = fileTablesOf(schedule ?? {});
  const all = Object.values(fileTables);
  if (!schedule || all.length === 0) return { body: await packJson(project, onProgress), tables: null };

  const tables = known(...all);
  const [onTables, onBody] = divided(onProgress, tables.packed ? 0 : tablesShare);
  tables.packed ??= {
    id: makeId('tables'),
    bytes: await packJson(fileTables.sentXer ? fileTables : all[0], onTables),
  };
  const body = await packJson({ ...project, schedule: withoutFileTables(schedule) }, onBody);
  return { body, tables: { ...tables.packed, header: { [headerTable]: rowsOf(all[0], headerTable) } } };
}

/** The project that was packed, read in short steps. Throws a sentence when it is damaged. */
export async function unpackProject({ body, tables }: PackedProject, onProgress?: OnProgress): Promise<ProjectFile> {
  const [onTables, onBody] = divided(onProgress, tables ? tablesShare : 0);
  const unpacked = tables && ((await unpackJson(tables.bytes, onTables).catch(damaged)) as XerTables | FileTables);
  const project = projectFileOf(await unpackJson(body, onBody).catch(damaged));
  if (!unpacked || !project.schedule) return project;
  // A project that has sent nothing has the tables that it came from, and no name for them.
  const fileTables = 'sentXer' in unpacked ? (unpacked as FileTables) : { sourceXer: unpacked as XerTables };
  known(...Object.values(fileTables)).packed = tables;
  return { ...project, schedule: { ...project.schedule, ...fileTables } };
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
