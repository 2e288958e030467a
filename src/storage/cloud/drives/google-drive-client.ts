/*
 * Offers the folders and files of Google Drive as a CloudClient. Requests made in the user's name
 * go through driveRequests, which adds the token and turns failures into sentences, and the
 * answers are checked against the shapes at the end before use. Listing and finding share one
 * search that reduces files of the same name to the oldest, and writing relies on that: it
 * searches before the upload to test the condition, and after making a new file to discover a
 * twin. No knowledge of files is kept between calls; a caller passes back the CloudFile it got,
 * whose etag is Google's version number.
 */
import { aText, listOf, recordOf, recordOver } from '../../../basics/shapes';
import {
  type CloudClient,
  type CloudFile,
  type CloudFolderEntry,
  type CloudWriteOptions,
  EtagConflictError,
} from '../cloud-client';
import type { AccessTokens } from './access-tokens';
import {
  type DriveAnswer,
  type DriveRequest,
  type DriveRequests,
  driveRequests,
  type Fetch,
  jsonType,
  withJson,
} from './drive-requests';
import { simpleUploadLimit, type Upload, uploadInParts } from './upload-in-parts';

/**
 * The addresses built here begin with this origin; driveRequests refuses to send the token
 * anywhere else.
 */
const origin = 'https://www.googleapis.com';
const folderType = 'application/vnd.google-apps.folder';

/** The folders and files of Google Drive, shared drives included, through its REST interface v3. */
export function googleDriveClient(tokens: AccessTokens, send?: Fetch): CloudClient {
  const drive = driveRequests({ label: 'Google Drive', origin, repeatsRefused: true }, tokens, send);
  return {
    provider: 'gdrive',
    label: 'Google Drive',
    signIn: tokens.signIn,
    resume: tokens.resume,
    account: async () => {
      // Google answers this request only when it names the fields that are wanted.
      const { user } = await drive.jsonOf(await drive.ask(`${origin}/drive/v3/about?fields=user`), anAbout);
      return { email: user.emailAddress, name: user.displayName };
    },
    list: (folderId) => filesIn(drive, folderId),
    find: (folderId, name) => find(drive, folderId, name),
    // With alt=media Google sends the content of the file instead of its description.
    read: async ({ id }) => (await drive.ask(address('drive', id, { alt: 'media' }))).body,
    write: (folderId, name, json, options = {}) => write(drive, { folderId, name, json }, options),
    remove: (file) => trash(drive, file),
    folders: (parentId) => folders(drive, parentId),
    createFolder: async (parentId, name) => {
      // "~shared" is a view and no folder, so nothing can be made in it. As at the top level, the
      // new folder goes to My Drive, which Google also knows by the id "root".
      const parents = [parentId === null || parentId === '~shared' ? 'root' : parentId];
      const request = withJson('POST', { name, mimeType: folderType, parents });
      return entryOf(
        await drive.jsonOf(await drive.ask(address('drive', null, { fields: 'id,name' }), request), anItem),
      );
    },
  };
}

async function folders(drive: DriveRequests, parentId: string | null): Promise<CloudFolderEntry[]> {
  if (parentId === null) {
    return [
      { id: 'root', name: 'My Drive' },
      { id: '~shared', name: 'Shared with me' },
    ];
  }
  const place = parentId === '~shared' ? 'sharedWithMe' : `${quoted(parentId)} in parents`;
  const q = `${place} and mimeType='${folderType}' and trashed=false`;
  return (await search(drive, 'id,name', { q, orderBy: 'name', pageSize: '500' })).map(entryOf);
}

/** Google allows several files of one name in a folder. For everybody the oldest counts, and the others do not exist. */
async function filesIn(drive: DriveRequests, folderId: string, andQuery = ''): Promise<CloudFile[]> {
  // For the folder F1 and the name a.json this gives: 'F1' in parents and name='a.json' and
  // trashed=false, followed by the exclusion of folders.
  const q = `${quoted(folderId)} in parents${andQuery} and trashed=false and mimeType!='${folderType}'`;
  const oldest = new Map<string, Item>();
  // Creation times come in one format that sorts as text. The id decides between equal times, so
  // that every user picks the same file whatever the order of the answer.
  const age = ({ createdTime, id }: Item) => `${createdTime} ${id}`;
  for (const item of await search(drive, 'id,name,version,createdTime', { q, pageSize: '1000' })) {
    const twin = oldest.get(item.name);
    if (!twin || age(item) < age(twin)) oldest.set(item.name, item);
  }
  return [...oldest.values()].map(fileOf);
}

async function find(drive: DriveRequests, folderId: string, name: string): Promise<CloudFile | null> {
  const files = await filesIn(drive, folderId, ` and name=${quoted(name)}`);
  // The name is compared again, so a result that Google counts as a match but that is spelled
  // differently is not taken.
  return files.find((file) => file.name === name) ?? null;
}

/** A page may be short or empty although more follow, so even the search for one name goes through them all. */
async function search(drive: DriveRequests, fields: string, query: Record<string, string>): Promise<Item[]> {
  // Google sends only the fields named here. Without nextPageToken among them, the loop would end
  // after the first page.
  const parameters = { ...query, fields: `nextPageToken,files(${fields})`, includeItemsFromAllDrives: 'true' };
  const items: Item[] = [];
  let pageToken: string | undefined;
  do {
    const answer = await drive.ask(address('drive', null, { ...parameters, ...(pageToken && { pageToken }) }));
    const page = await drive.jsonOf(answer, aPage);
    items.push(...page.files);
    pageToken = page.nextPageToken;
  } while (pageToken);
  return items;
}

async function trash(drive: DriveRequests, { id }: CloudFile): Promise<void> {
  // The file goes to the trash and is not deleted for good. It vanishes for this client because
  // the searches ask for trashed=false.
  await drive.ask(address('drive', id), withJson('PATCH', { trashed: true }));
}

interface Writing {
  folderId: string;
  name: string;
  json: Blob;
}

/** Google writes without conditions, so `ifMatch` is tested by a request of its own, as late as can be. */
async function write(drive: DriveRequests, writing: Writing, options: CloudWriteOptions): Promise<CloudFile> {
  const { existing, ifMatch, onProgress } = options;
  const lookUp = () => find(drive, writing.folderId, writing.name);
  // Undefined means that nobody has looked yet, null that there is no such file.
  let current = existing;
  const confirm = async () => {
    if (ifMatch === undefined) return;
    const fresh = await lookUp();
    if (ifMatch === '' && fresh) throw new EtagConflictError('created meanwhile');
    // Each file counts its own versions: one that was removed and made again may show the expected number.
    const isSame = fresh?.etag === ifMatch && fresh.id === (current ?? fresh).id;
    // If version 7 of file A is expected, only that passes: A at version 8, another file at
    // version 7 and a missing file all fail. When no file was given, the etag alone decides.
    if (ifMatch !== '' && !isSame) throw new EtagConflictError('changed');
    current = fresh;
  };

  await confirm();
  // Only a write with neither a condition nor a given file still has to look here, since confirm
  // has set the file otherwise.
  if (current === undefined) current = await lookUp();
  const written = await upload(drive, writing, current, { confirm, onProgress });
  // Replacing the content of a known file makes no new one, so there is no twin to look for.
  if (current) return written;

  // Somebody else may have made a file of this name since the last look. Both writers search after
  // their upload and agree on the oldest, so the younger file is the one to go.
  const oldest = await lookUp();
  if (!oldest || oldest.id === written.id) return written;
  // A twin that cannot be removed does no harm, since nobody finds it.
  await trash(drive, written).catch(() => {});
  if (ifMatch === '') throw new EtagConflictError('created meanwhile');
  // Only a write without a condition gets this far, as any other has found its file or failed. Its
  // content goes into the older file, whose id the result then carries.
  return upload(drive, writing, oldest, { confirm, onProgress });
}

/** Replaces the content of a file, or without one makes a new file. */
async function upload(
  drive: DriveRequests,
  { folderId, name, json }: Writing,
  file: CloudFile | null,
  watch: Pick<Upload, 'confirm' | 'onProgress'>,
): Promise<CloudFile> {
  // Used for a new file only; an existing one keeps its name and its folder.
  const metadata = { name, parents: [folderId], mimeType: 'application/json' };
  const ask = (uploadType: string, request: DriveRequest) =>
    drive.ask(address('upload/drive', file?.id ?? null, { uploadType, fields: 'id,name,version' }), request);

  let answer: DriveAnswer;
  // A large file goes up in parts, during which confirm can test the condition again. The two
  // simple ways send everything in one request, so for them the test before the upload is the
  // last.
  if (json.size > simpleUploadLimit) {
    const type = { 'X-Upload-Content-Type': 'application/json' };
    // This request carries no content yet. Google answers with the address for the parts in the
    // Location header.
    const { headers } = await ask('resumable', file ? withJson('PATCH', {}, type) : withJson('POST', metadata, type));
    const address = headers.get('Location') ?? '';
    // Status 308 has to be accepted explicitly, because driveRequests throws on statuses from 300
    // up.
    answer = await uploadInParts(drive, json, { ...watch, address, accepts: [goOn], nextStart });
  } else if (file) {
    answer = await ask('media', { method: 'PATCH', headers: jsonType, body: json });
  } else {
    answer = await ask('multipart', multipart(metadata, json));
  }
  return fileOf(await drive.jsonOf(answer, anItem));
}

/** The status with which Google asks for the next part of an upload. It may have kept less than it was sent. */
const goOn = 308;

/**
 * Gives the byte at which the next part starts, or null when the upload is finished. Range names
 * the last byte kept: "bytes=0-99" means that 100 bytes have arrived and the next part starts at
 * 100.
 */
function nextStart({ status, headers }: DriveAnswer, end: number): number | null {
  if (status !== goOn) return null;
  const lastKept = headers.get('Range')?.match(/-(\d+)$/);
  return lastKept ? Number(lastKept[1]) + 1 : end;
}

/**
 * Joins the description and the content into one request, in the order Google expects. The blob
 * takes the content as it is, so a large file need not become a text first.
 */
function multipart(metadata: object, json: Blob): DriveRequest {
  const boundary = `vantrel${Date.now()}`;
  return {
    method: 'POST',
    headers: { 'Content-Type': `multipart/related; boundary=${boundary}` },
    body: new Blob([
      `--${boundary}\r\nContent-Type: application/json; charset=UTF-8\r\n\r\n${JSON.stringify(metadata)}\r\n`,
      `--${boundary}\r\nContent-Type: application/json\r\n\r\n`,
      json,
      `\r\n--${boundary}--`,
    ]),
  };
}

/**
 * Without a file id the address means the whole collection, for searching and creating.
 * supportsAllDrives comes last, so no query can switch it off; without it Google does not find
 * files in shared drives.
 */
function address(root: 'drive' | 'upload/drive', fileId: string | null, query: Record<string, string> = {}): string {
  const file = fileId === null ? '' : `/${encodeURIComponent(fileId)}`;
  return `${origin}/${root}/v3/files${file}?${new URLSearchParams({ ...query, supportsAllDrives: 'true' })}`;
}

/**
 * Makes a text literal for Google's query language, with a backslash before each quote and
 * backslash. O'Neil becomes 'O\'Neil', where the bare quote would end the text early.
 */
function quoted(text: string): string {
  return `'${text.replace(/[\\']/g, '\\$&')}'`;
}

/**
 * The version and the creation time are optional because each request asks only for the fields it
 * needs.
 */
interface Item {
  id: string;
  name: string;
  version?: string;
  createdTime?: string;
}

const anItem = recordOf<Item>({ id: aText, name: aText, version: aText, createdTime: aText }, ['id', 'name']);

const aPage = recordOf<{ files: Item[]; nextPageToken?: string }>({ files: listOf(anItem), nextPageToken: aText }, [
  'files',
]);

const nobody = { emailAddress: '', displayName: '' };
const anAbout = recordOver({ user: nobody }, { user: recordOver(nobody, { emailAddress: aText, displayName: aText }) });

/**
 * Google raises the version with every change to a file, which lets it serve as the etag.
 */
function fileOf({ id, name, version = '' }: Item): CloudFile {
  return { id, name, etag: version };
}

function entryOf({ id, name }: Item): CloudFolderEntry {
  return { id, name };
}
