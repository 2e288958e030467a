import type { OnProgress } from '../backend';

export type CloudProvider = 'gdrive' | 'onedrive';

/** One user's way to the folders and files of Google Drive or OneDrive. */
export interface CloudClient {
  provider: CloudProvider;
  label: 'Google Drive' | 'OneDrive';
  signIn: () => Promise<void>;
  /** Takes up an earlier sign-in without any window, and tells whether it could. */
  resume: () => Promise<boolean>;
  account: () => Promise<CloudAccount>;
  /** The files directly in a folder, without its folders. */
  list: (folderId: string) => Promise<CloudFile[]>;
  find: (folderId: string, name: string) => Promise<CloudFile | null>;
  /** Contents travel as blobs: those of a large project are longer than a text can be. */
  read: (file: CloudFile) => Promise<Blob>;
  /** The result is the file as written, with its new etag. */
  write: (folderId: string, name: string, json: Blob, options?: CloudWriteOptions) => Promise<CloudFile>;
  remove: (file: CloudFile) => Promise<void>;
  /** The folders in another, or without one the places at the top. An id that begins with "~" is only for browsing. */
  folders: (parentId: string | null) => Promise<CloudFolderEntry[]>;
  createFolder: (parentId: string | null, name: string) => Promise<CloudFolderEntry>;
}

export interface CloudFile {
  id: string;
  name: string;
  /** Changes with every write. */
  etag: string;
}

export interface CloudWriteOptions {
  /** The file of that name as it was just found, or null for none. Left out, the client looks it up. */
  existing?: CloudFile | null;
  /** The etag that the file must still have; the empty text when it must still be absent. */
  ifMatch?: string;
  /** Hears how far the upload of a large file is. */
  onProgress?: OnProgress | undefined;
}

export interface CloudAccount {
  email: string;
  name: string;
}

export interface CloudFolderEntry {
  id: string;
  name: string;
}

/** A file is no longer as `ifMatch` expected it. */
export class EtagConflictError extends Error {}
