import { makeId } from '../../basics/ids';
import { aText, isRecord, listOf, type Shape } from '../../basics/shapes';
import type { CloudFile } from './cloud-client';
import { attempts, type Folder, jsonIn, stateOf } from './folder';

/** A small file that the whole team rewrites. */
export interface CommonFile<Content> {
  name: string;
  /** What a sentence calls it. */
  title: string;
  shape: Shape<Content>;
  toJson: (content: Content) => object;
}

interface Reading<Content> {
  file: CloudFile | null;
  /** Undefined when the file is missing or damaged. */
  content: Content | undefined;
  /** What a damaged file holds. */
  damaged: Blob | null;
  /** The ids of the latest changes that went into it. */
  changes: string[];
}

const changesKept = 20;

export async function readCommonFile<Content>(folder: Folder, common: CommonFile<Content>): Promise<Reading<Content>> {
  return readFound(folder, common, await folder.find(common.name));
}

/**
 * Changes what the file holds at this moment, and starts again when somebody else changes it meanwhile.
 * A damaged file is first kept under another name. A change that gives null writes nothing.
 */
export async function changeCommonFile<Content>(
  folder: Folder,
  common: CommonFile<Content>,
  change: (reading: Reading<Content>) => Content | null | Promise<Content | null>,
): Promise<void> {
  const changeId = makeId('chg');
  for (let attempt = 0; attempt < attempts; attempt++) {
    const reading = await readCommonFile(folder, common);
    const content = await change(reading);
    if (content === null) return;
    if (reading.damaged) await folder.write(`${makeId('damaged')}-${common.name}.txt`, reading.damaged);

    const json = { ...common.toJson(content), changes: [...reading.changes, changeId].slice(-changesKept) };
    const text = new Blob([JSON.stringify(json, null, 1)], { type: 'application/json' });
    const written = await folder.writeOver(reading.file, common.name, text);
    if (!written) continue;

    // Google Drive tests and writes in two requests, so a write that was accepted may be gone a moment later.
    // The id tells that from a later change that builds on this one, after which it must not be made again.
    const now = await folder.find(common.name);
    if (!now || stateOf(now) === stateOf(written)) return;
    if ((await readFound(folder, common, now)).changes.includes(changeId)) return;
  }
  throw new Error(`The ${common.title} in the cloud folder kept changing; try again.`);
}

async function readFound<Content>(
  folder: Folder,
  { shape }: CommonFile<Content>,
  file: CloudFile | null,
): Promise<Reading<Content>> {
  if (!file) return { file, content: undefined, damaged: null, changes: [] };
  const text = await folder.read(file);
  const json = await jsonIn(text);
  const content = shape(json);
  const changes = listOf(aText)(isRecord(json) && json.changes) ?? [];
  return { file, content, damaged: content === undefined ? text : null, changes };
}
