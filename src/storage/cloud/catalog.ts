import { aText, isRecord } from '../../basics/shapes';
import { projectFileFormat } from '../../interchange/project-file';
import { aVersion, summaryOf } from '../../interchange/team/project-list';
import { type CommonFile, changeCommonFile, readCommonFile } from './common-file';
import { projectFiles } from './file-names';
import { type Folder, jsonIn, stateOf } from './folder';
import { type Save, saveOf, stampOf } from './project-document';

export interface CatalogEntry extends Save {
  /** The state in which the save left its file. While that holds, nobody needs to fetch the file for its stamp. */
  fileState: string | undefined;
}

interface Catalog {
  /** The folder's projects by their ids. */
  projects: Map<string, CatalogEntry>;
  /** The last versions of deleted ones: what is saved again counts on from there. */
  deleted: Map<string, number>;
}

/** What the catalogue has of one project; a damaged one has nothing. */
export async function listedProject(
  folder: Folder,
  id: string,
): Promise<{ listed: CatalogEntry | undefined; deletedVersion: number | undefined }> {
  const { content } = await readCommonFile(folder, catalogFile);
  return { listed: content?.projects.get(id), deletedVersion: content?.deleted.get(id) };
}

/** The whole catalogue. A damaged one is repaired on the way. */
export async function readCatalog(folder: Folder): Promise<Catalog> {
  const { content, damaged } = await readCommonFile(folder, catalogFile);
  let catalog = content ?? emptyCatalog();
  if (!damaged) return catalog;
  await changeCatalog(folder, async (repaired) => {
    catalog = repaired;
    return true;
  });
  return catalog;
}

/** Has the catalogue of this moment edited, perhaps several times. The edit tells whether it is to be written. */
export function changeCatalog(folder: Folder, edit: (catalog: Catalog) => Promise<boolean>): Promise<void> {
  return changeCommonFile(folder, catalogFile, async ({ content, damaged }) => {
    const catalog = content ?? (damaged ? await rebuiltCatalog(folder) : emptyCatalog());
    return (await edit(catalog)) ? catalog : null;
  });
}

const catalogFile: CommonFile<Catalog> = {
  name: 'vantrel-catalog.json',
  title: 'project list',
  shape: (json) => {
    if (!isRecord(json) || !isRecord(json.projects)) return undefined;
    const members = Object.entries(json.projects).filter(([id]) => id !== '');
    const projects = members.map(([id, entry]): [string, CatalogEntry] => [
      id,
      { ...saveOf(entry, id), fileState: aText(isRecord(entry) && entry.fileState) },
    ]);
    const deleted = Object.entries(isRecord(json.deleted) ? json.deleted : {}) as [string, number][];
    return { projects: new Map(projects), deleted: new Map(deleted.filter(([, version]) => aVersion(version))) };
  },
  toJson: ({ projects, deleted }) => ({
    format: 'vantrel-catalog',
    projects: Object.fromEntries(projects),
    deleted: Object.fromEntries(deleted),
  }),
};

function emptyCatalog(): Catalog {
  return { projects: new Map(), deleted: new Map() };
}

/** What the documents themselves tell, fetched one at a time. */
async function rebuiltCatalog(folder: Folder): Promise<Catalog> {
  const catalog = emptyCatalog();
  for (const file of await folder.list()) {
    const id = projectFiles.idOf(file.name);
    if (id === null) continue;
    const document = await folder.read(file);
    const save = (await stampOf(document, id)) ?? (await firstSaveOf(document, id));
    if (save) catalog.projects.set(id, { ...save, fileState: stateOf(file) });
  }
  return catalog;
}

async function firstSaveOf(document: Blob, id: string): Promise<Save | undefined> {
  const json = await jsonIn(document);
  return isRecord(json) && json.format === projectFileFormat ? saveOf(summaryOf(json), id) : undefined;
}
