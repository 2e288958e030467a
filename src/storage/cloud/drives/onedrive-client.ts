/*
 * Turns folder and file operations into requests to Microsoft Graph, and Graph's answers into the
 * program's own entries. JSON answers pass through the shapes declared at the end before a field
 * is read. An id is one text, drive and item joined by "!", so an item in somebody else's drive
 * can be reached from its id alone: `idOf` joins the halves and `driveItemPath` takes them apart.
 * Writes can be bound to an etag, and a refused one surfaces as an `EtagConflictError`.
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
import { type DriveAnswer, type DriveRequests, driveRequests, type Fetch, jsonType, withJson } from './drive-requests';
import { simpleUploadLimit, uploadInParts } from './upload-in-parts';

const origin = 'https://graph.microsoft.com';
const graph = `${origin}/v1.0`;
const conflictBehavior = '@microsoft.graph.conflictBehavior';
const downloadUrl = '@microsoft.graph.downloadUrl';

/** The folders and files of OneDrive, as drive items of Microsoft Graph v1.0. */
export function oneDriveClient(tokens: AccessTokens, send?: Fetch): CloudClient {
  const drive = driveRequests({ label: 'OneDrive', origin, repeatsRefused: false }, tokens, send);
  return {
    provider: 'onedrive',
    label: 'OneDrive',
    signIn: tokens.signIn,
    resume: tokens.resume,
    account: async () => {
      const user = await drive.jsonOf(await drive.ask(`${graph}/me?$select=displayName,mail,userPrincipalName`), aUser);
      // An empty mail also gives way to the principal name, which `??` would not do.
      return { email: user.mail || user.userPrincipalName, name: user.displayName };
    },
    list: async (folderId) => {
      // `parentReference` has to be selected because `idOf` takes the drive from it, and `file`
      // because only files carry it, which is how folders are dropped.
      const items = await allPages(drive, `${childrenOf(folderId)}?$select=id,name,eTag,file,parentReference&$top=999`);
      return items.filter((item) => item.file).map((item) => fileOf(item, folderId));
    },
    find: (folderId, name) => find(drive, folderId, name),
    read: (file) => read(drive, file),
    write: (folderId, name, json, options = {}) => write(drive, folderId, name, json, options),
    // A file that is already gone counts as removed. No etag is sent, so whatever version is there
    // goes.
    remove: async ({ id }) => void (await drive.ask(driveItemPath(id), { method: 'DELETE', accepts: [404] })),
    folders: (parentId) => folders(drive, parentId),
    createFolder: async (parentId, name) => {
      // With "rename" a folder that already has this name is left alone and the new one gets
      // another name, so the name returned is the one in the answer.
      const request = withJson('POST', { name, folder: {}, [conflictBehavior]: 'rename' });
      const folder = await drive.jsonOf(await drive.ask(childrenOf(parentId ?? '~me'), request), anItem);
      return { id: idOf(folder), name: folder.name };
    },
  };
}

async function folders(drive: DriveRequests, parentId: string | null): Promise<CloudFolderEntry[]> {
  if (parentId === null) {
    return [
      { id: '~me', name: 'My files' },
      { id: '~shared', name: 'Shared with me' },
    ];
  }
  if (parentId === '~shared') {
    const items = await allPages(drive, `${graph}/me/drive/sharedWithMe`);
    // The id comes from `remoteItem`, which points into the owner's drive; shared items that are
    // not folders are left out.
    return items.flatMap(({ name, remoteItem }) => (remoteItem?.folder ? [{ id: idOf(remoteItem), name }] : []));
  }
  const items = await allPages(drive, `${childrenOf(parentId)}?$select=id,name,folder,parentReference&$top=999`);
  return items.filter((item) => item.folder).map((item) => ({ id: idOf(item, parentId), name: item.name }));
}

async function allPages(drive: DriveRequests, first: string): Promise<Item[]> {
  const items: Item[] = [];
  // The next link is a complete address and is followed as it stands; a page without one ends the
  // loop.
  for (let address: string | undefined = first; address; ) {
    const page: Page = await drive.jsonOf(await drive.ask(address), aPage);
    items.push(...page.value);
    address = page['@odata.nextLink'];
  }
  return items;
}

async function find(drive: DriveRequests, folderId: string, name: string): Promise<CloudFile | null> {
  const answer = await drive.ask(`${namedIn(folderId, name)}?$select=id,name,eTag,parentReference`, { accepts: [404] });
  return answer.status === 404 ? null : fileOf(await drive.jsonOf(answer, anItem), folderId);
}

/**
 * Graph answers a request for the content by sending on to another host, which a page cannot follow with its token. The
 * address there is a key of its own for a short time, so it is asked for with each reading and kept nowhere.
 */
async function read(drive: DriveRequests, { id }: CloudFile): Promise<Blob> {
  const item = await drive.jsonOf(await drive.ask(driveItemPath(id)), aDownload);
  return (await drive.askOpenly(item[downloadUrl])).body;
}

/**
 * `ifMatch` has three meanings: undefined replaces whatever is there, the empty text only creates
 * a file, and an etag only replaces that very version.
 */
async function write(
  drive: DriveRequests,
  folderId: string,
  name: string,
  json: Blob,
  { ifMatch, onProgress }: CloudWriteOptions,
): Promise<CloudFile> {
  const path = namedIn(folderId, name);
  const condition: Record<string, string> = ifMatch ? { 'If-Match': ifMatch } : {};
  // With an etag, 404 means that the file has been deleted since, which is a conflict too. Without
  // one it stays an ordinary failure.
  const accepts = ifMatch ? [404, 409, 412] : [409, 412];
  const unrefused = (answer: DriveAnswer) => {
    if (accepts.includes(answer.status)) throw new EtagConflictError('changed');
    return answer;
  };

  const sendWhole = () => {
    // The second colon ends the file's name and returns to Graph's own path. An empty `ifMatch`
    // sends no header, so "fail" is what protects an existing file.
    const address = `${path}:/content${ifMatch === '' ? `?${conflictBehavior}=fail` : ''}`;
    return drive.ask(address, { method: 'PUT', headers: { ...jsonType, ...condition }, body: json, accepts });
  };

  const sendInParts = async () => {
    const request = withJson('POST', { item: { [conflictBehavior]: ifMatch === '' ? 'fail' : 'replace' } }, condition);
    // The refusal has to be caught here, before the answer is read as a session with an upload
    // address.
    const session = unrefused(await drive.ask(`${path}:/createUploadSession`, { ...request, accepts }));
    return uploadInParts(drive, json, {
      address: (await drive.jsonOf(session, aSession)).uploadUrl,
      // Here 404 would mean that the upload has expired.
      accepts: [409, 412],
      // A file of 12,000,000 bytes has parts that end at 5,242,880, 10,485,760 and 12,000,000: 202
      // after the first two moves on to the next part, and the other status after the last ends
      // the upload. An accepted 409 or 412 also ends it, and `unrefused` then turns it into a
      // conflict.
      nextStart: ({ status }, end) => (status === 202 ? end : null),
      // The etag is only promised to be tested when the upload begins.
      confirm: async () => {
        // A file that has vanished gives undefined here, which differs from the etag as well, so
        // it is not created anew.
        if (ifMatch && (await find(drive, folderId, name))?.etag !== ifMatch) throw new EtagConflictError('changed');
      },
      onProgress,
    });
  };

  // A file of exactly 4,000,000 bytes still goes whole. Either way the last answer describes the
  // written file, with the etag for the next write.
  const answer = unrefused(await (json.size > simpleUploadLimit ? sendInParts() : sendWhole()));
  return fileOf(await drive.jsonOf(answer, anItem), folderId);
}

/** The places that serve only browsing stand for the top of the user's own drive. */
function childrenOf(folderId: string): string {
  return `${folderId.startsWith('~') ? `${graph}/me/drive/root` : driveItemPath(folderId)}/children`;
}

function namedIn(folderId: string, name: string): string {
  return `${driveItemPath(folderId)}:/${encodeURIComponent(name)}`;
}

function driveItemPath(id: string): string {
  const { driveId, itemId } = parseDriveItemId(id);
  // An empty drive half means the user's own drive.
  return `${graph}${driveId ? `/drives/${encodeURIComponent(driveId)}` : '/me/drive'}/items/${encodeURIComponent(itemId)}`;
}

/** Both halves can hold a "!" of their own: a company's drive is "b!Xy…", an item of a personal drive "4F2A…!105". */
function parseDriveItemId(id: string): { driveId: string; itemId: string } {
  // "b!Xy!01AB" gives drive "b!Xy" and item "01AB"; "4F2A!4F2A!105" gives "4F2A" and "4F2A!105". A
  // text without "!" is taken whole as an item id.
  const [, driveId = '', itemId = id] = id.match(/^((?:b!)?[^!]*)!(.+)$/) ?? [];
  return { driveId, itemId };
}

/**
 * When the answer names no drive, the item is taken to lie in its folder's drive. If that is
 * unknown too, the id starts with "!" and leads to the user's own drive.
 */
function idOf({ id, parentReference }: ItemPlace, folderId = ''): string {
  return `${parentReference?.driveId ?? parseDriveItemId(folderId).driveId}!${id}`;
}

function fileOf(item: Item, folderId: string): CloudFile {
  return { id: idOf(item, folderId), name: item.name, etag: item.eTag ?? '' };
}

interface ItemPlace {
  id: string;
  parentReference?: { driveId?: string };
  folder?: object;
}

interface Item extends ItemPlace {
  name: string;
  eTag?: string;
  file?: object;
  /** Where an item that somebody has shared really lies. */
  remoteItem?: ItemPlace;
}

interface Page {
  value: Item[];
  '@odata.nextLink'?: string;
}

/**
 * Only the presence of a facet matters, as it tells a file from a folder, so its content is not
 * looked at.
 */
const aFacet = recordOf<object>({}, []);
const place = { id: aText, parentReference: recordOf<{ driveId?: string }>({ driveId: aText }, []), folder: aFacet };
/**
 * Only id and name are required, because the requests select different fields and the rest may be
 * absent.
 */
const anItem = recordOf<Item>(
  { ...place, name: aText, eTag: aText, file: aFacet, remoteItem: recordOf<ItemPlace>(place, ['id']) },
  ['id', 'name'],
);
const aPage = recordOf<Page>({ value: listOf(anItem), '@odata.nextLink': aText }, ['value']);
const aDownload = recordOf<{ [downloadUrl]: string }>({ [downloadUrl]: aText }, [downloadUrl]);
const aSession = recordOf<{ uploadUrl: string }>({ uploadUrl: aText }, ['uploadUrl']);
const aUser = recordOver(
  { displayName: '', mail: '', userPrincipalName: '' },
  { displayName: aText, mail: aText, userPrincipalName: aText },
);
