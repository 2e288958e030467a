import type { OnProgress } from '../backend';
import { fromJsonBlob } from '../large-json';
import { type CloudClient, type CloudFile, EtagConflictError } from './cloud-client';

/** The files of one folder, as one user reaches them. */
export interface Folder {
  list: () => Promise<CloudFile[]>;
  find: (name: string) => Promise<CloudFile | null>;
  read: (file: CloudFile) => Promise<Blob>;
  /** Creates or replaces a file, whoever wrote it last. */
  write: (name: string, json: Blob) => Promise<CloudFile>;
  /** Writes only while the file is as it was found, or still absent. Null when somebody else came first. */
  writeOver: (found: CloudFile | null, name: string, json: Blob, onProgress?: OnProgress) => Promise<CloudFile | null>;
  /** The result is the file that was removed, if there was one. */
  remove: (name: string) => Promise<CloudFile | null>;
  /** Resolves when the user is signed in: from earlier on, or when something that the user asked for has been answered. */
  whenSignedIn: () => Promise<void>;
}

export function openFolder(client: CloudClient, folderId: string): Folder {
  let noteAnswer = () => {};
  const firstAnswer = new Promise<void>((resolve) => {
    noteAnswer = resolve;
  });
  const noted = <Answer>(answer: Answer) => {
    noteAnswer();
    return answer;
  };
  const find = (name: string) => client.find(folderId, name).then(noted);

  return {
    list: () => client.list(folderId).then(noted),
    find,
    read: (file) => client.read(file),
    write: async (name, json) => client.write(folderId, name, json, { existing: await find(name) }),
    writeOver: async (found, name, json, onProgress) => {
      try {
        return await client.write(folderId, name, json, { existing: found, ifMatch: found?.etag ?? '', onProgress });
      } catch (error) {
        if (error instanceof EtagConflictError) return null;
        throw error;
      }
    },
    remove: async (name) => {
      const file = await find(name);
      if (file) await client.remove(file);
      return file;
    },
    whenSignedIn: async () => ((await client.resume()) ? undefined : firstAnswer),
  };
}

/** Stays the same while nobody touches a file. Its etag alone may come again when it is removed and made anew. */
export function stateOf({ id, etag }: CloudFile): string {
  return `${id} ${etag}`;
}

/** The value in a file's content; undefined when it is no JSON. */
export async function jsonIn(content: Blob): Promise<unknown> {
  try {
    return await fromJsonBlob(content);
  } catch (error) {
    if (error instanceof SyntaxError) return undefined;
    throw error;
  }
}

/** How often a write is tried while others keep coming first. */
export const attempts = 5;
