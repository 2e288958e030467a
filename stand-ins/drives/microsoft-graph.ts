/*
 * Answers Microsoft Graph v1.0 requests for drive items out of the values in a `Drive`.
 * `answerAsGraph` splits the work by origin: Graph itself needs a token, while the upload and
 * download hosts refuse one. A Graph path is resolved to an item first, and then perhaps to a
 * child by its name. Small files and finished uploads both end in `store`, which decides between
 * replacing, creating and refusing. Client ids carry a prefix for the owner's drive, which is
 * taken off on the way in and put on by `recordOf`.
 */
import {
  type Account,
  accounts,
  addItem,
  beginUpload,
  type Call,
  callerOf,
  type Drive,
  type Item,
  isSharedWith,
  jsonBodyOf,
  pageSize,
  Refusal,
  receivePart,
  rewrite,
  selected,
  visibleItem,
} from './drive';

/** Contents come and go by other hosts than Graph. */
export const uploadOrigin = 'https://uploads.onedrive.invalid';
export const downloadOrigin = 'https://downloads.onedrive.invalid';

/** Ana has a company's drive and Ben a personal one. Their ids hold a "!" in different places. */
const drives = { ana: { id: 'b!Ana-drive', itemPrefix: '01' }, ben: { id: 'be4f', itemPrefix: 'BE4F!' } };

/**
 * Read from the query of a PUT, from `item` in the body that opens an upload session, and from the
 * top level of a new folder's body.
 */
const conflictBehavior = '@microsoft.graph.conflictBehavior';

/**
 * "/v1.0/me/drive/items/01team:/plan.json:/content" gives no drive id, item "01team", name
 * "plan.json" and action "content". With "root" the item id stays undefined.
 */
const itemPath = /^\/v1\.0\/(?:me\/drive|drives\/([^/]+))\/(?:root|items\/([^/:]+))(?::\/([^/:]+):?)?(?:\/(\w+))?$/;

/** Answers as Microsoft Graph v1.0 does for drive items. */
export function answerAsGraph(drive: Drive, call: Call): Response {
  const { method, url } = call;
  if (url.origin === uploadOrigin) return continueUpload(drive, call);
  if (url.origin === downloadOrigin) return download(drive, call);

  const account = callerOf('onedrive', drive, call);
  if (url.pathname === '/v1.0/me') {
    const { name, email } = accounts[account];
    // Ben's `mail` is null, so a client finds his address only in `userPrincipalName`.
    return Response.json({ displayName: name, mail: account === 'ana' ? email : null, userPrincipalName: email });
  }
  if (url.pathname === '/v1.0/me/drive/sharedWithMe') {
    const shared = [...drive.items.values()].filter((item) => isSharedWith(account, item));
    // The outer id is that of the link. The id that leads to the folder, and its drive, are in
    // `remoteItem`.
    const links = shared.map((item) => ({ id: 'link', name: item.name, remoteItem: recordOf(item) }));
    return pageOf(url, links);
  }

  // Decoding comes after the match, so an encoded slash in a name cannot split the path. It
  // reaches `childNamed`, which refuses it.
  const [path, driveId, itemId, name, action] =
    url.pathname.match(itemPath)?.map((part) => part && decodeURIComponent(part)) ?? [];
  if (!path) throw new Refusal(400, 'Invalid request.');
  const item = addressedItem(drive, account, driveId, itemId);
  if (name) return answerByName(drive, call, account, item, name, action);

  // Without an action the key ends in a blank, as in "GET ".
  switch (`${method} ${action ?? ''}`) {
    case 'GET children':
      return pageOf(
        url,
        childrenOf(drive, item).map((child) => recordOf(child, url)),
      );
    case 'POST children':
      return createFolder(drive, item, jsonBodyOf(call));
    case 'GET content':
      // The answer sends on to another host, where a browser does not follow with a token.
      throw new TypeError('Failed to fetch');
    case 'GET ':
      return Response.json(recordOf(item, url));
    case 'DELETE ':
      // What lay in a deleted folder stays in the map, but `canSee` finds no way up from it any
      // more, so `visibleItem` refuses it.
      drive.items.delete(item.id);
      return new Response(null, { status: 204 });
    default:
      throw new Refusal(405, 'The method is not allowed.');
  }
}

/** The id by which a client knows one of Ana's items. */
export function clientIdOfAnas(id: string): string {
  // For "team" this is "b!Ana-drive!01team". The first "!" belongs to the drive's id, the second
  // divides it from the item's.
  return `${drives.ana.id}!${drives.ana.itemPrefix}${id}`;
}

function addressedItem(drive: Drive, account: Account, driveId: string | undefined, itemId: string | undefined): Item {
  const { id, itemPrefix } = Object.values(drives).find(({ id }) => id === driveId) ?? drives[account];
  // The prefix is cut off by length alone and checked only below. If Ben asks for "01team" in his
  // own drive, five characters go, and "m" is not found.
  const item = visibleItem(drive, account, itemId?.slice(itemPrefix.length) ?? account);
  // The item's owner must match the drive addressed. An unknown drive id has fallen back to the
  // caller's own drive above and fails here.
  const isThere =
    drives[item.owner].id === id && (driveId ?? id) === id && (itemId ?? itemPrefix).startsWith(itemPrefix);
  if (!isThere) throw new Refusal(404, 'The item lies in another drive.');
  return item;
}

function answerByName(drive: Drive, call: Call, account: Account, folder: Item, name: string, action?: string) {
  const file = childNamed(drive, folder, name);
  const request = `${call.method} ${action ?? ''}`;
  if (request === 'GET ') {
    if (!file) throw new Refusal(404, 'The item was not found.');
    return Response.json(recordOf(file, call.url));
  }

  // No header means no condition. With one, the file must exist and be unchanged: `rewrite` raises
  // the version, so an eTag from before it gets 412.
  const ifMatch = call.headers.get('If-Match');
  if (ifMatch !== null && !file) throw new Refusal(404, 'The item was not found.');
  if (ifMatch !== null && file && ifMatch !== eTagOf(file)) throw new Refusal(412, 'The eTag does not match.');
  if (request === 'PUT content') {
    if (call.body.length > 4 * 1024 * 1024) throw new Refusal(413, 'The request is too large.');
    return store(drive, folder, name, new Blob([call.body]), call.url.searchParams.get(conflictBehavior) === 'fail');
  }
  if (request !== 'POST createUploadSession') throw new Refusal(405, 'The method is not allowed.');
  // The default is the reverse of the PUT above: a session replaces a file only if told to, a PUT
  // unless told to fail.
  const mustBeNew = jsonBodyOf(call).item?.[conflictBehavior] !== 'replace';
  if (mustBeNew && file) throw new Refusal(409, 'The name exists already.');
  const uploadId = beginUpload(drive, { account, parentId: folder.id, name, mustBeNew });
  return Response.json({ uploadUrl: `${uploadOrigin}/${uploadId}` });
}

function continueUpload(drive: Drive, call: Call): Response {
  if (call.headers.has('Authorization')) throw new Refusal(401, 'An upload takes no token.');
  const uploadId = call.url.pathname.slice(1);
  // An id that is not there falls through to `receivePart` and its 404.
  if (call.method === 'DELETE' && drive.uploads.delete(uploadId)) return new Response(null, { status: 204 });
  const { upload, isComplete } = receivePart(drive, uploadId, call, 320 * 1024);
  const { account, parentId, name, received, mustBeNew = false } = upload;
  if (!isComplete) return Response.json({ nextExpectedRanges: [`${received.size}-`] }, { status: 202 });
  // The folder is looked up again, as it may have been deleted since the session began. `store`
  // likewise repeats the check of the name, which another request may have taken.
  return store(drive, visibleItem(drive, account, parentId), name, received, mustBeNew);
}

function download(drive: Drive, { headers, url }: Call): Response {
  if (headers.has('Authorization')) throw new Refusal(401, 'A download takes no token.');
  // The address holds the bare id, without prefix. A folder's null content gives 404 too.
  const content = drive.items.get(url.pathname.slice(1))?.content;
  if (!content) throw new Refusal(404, 'The item was not found.');
  return new Response(content);
}

function store(drive: Drive, folder: Item, name: string, content: Blob, mustBeNew: boolean): Response {
  const file = childNamed(drive, folder, name);
  if (file && mustBeNew) throw new Refusal(409, 'The name exists already.');
  // The file keeps its id and the spelling of its name: writing "plan.json" over "Plan.json"
  // leaves "Plan.json".
  if (file) return Response.json(recordOf(rewrite(file, content)));
  // The folder's owner, not the caller, owns the new file, because `drives[item.owner]` tells in
  // which drive an item lies.
  const created = addItem(drive, { name, parentId: folder.id, owner: folder.owner, content });
  return Response.json(recordOf(created), { status: 201 });
}

function createFolder(drive: Drive, parent: Item, wanted: { name: string; [conflictBehavior]?: string }): Response {
  let { name } = wanted;
  // Each try adds the count to the name first wanted. With "Plans" and "plans 1" taken, the result
  // is "Plans 2".
  for (let count = 1; childNamed(drive, parent, name); count++) {
    if (wanted[conflictBehavior] !== 'rename') throw new Refusal(409, 'The name exists already.');
    name = `${wanted.name} ${count}`;
  }
  const folder = addItem(drive, { name, parentId: parent.id, owner: parent.owner, content: null });
  return Response.json(recordOf(folder), { status: 201 });
}

/** Upper and lower case make no other name. */
function childNamed(drive: Drive, folder: Item, name: string): Item | undefined {
  // Runs on each lookup by name, so a bad name gets 400 even where the request only reads.
  if (/[/\\:*?"<>|]|^ | $/.test(name)) throw new Refusal(400, `The name holds invalid characters: ${name}`);
  return childrenOf(drive, folder).find((child) => child.name.toLowerCase() === name.toLowerCase());
}

function childrenOf(drive: Drive, folder: Item): Item[] {
  return [...drive.items.values()].filter((item) => item.parentId === folder.id);
}

function pageOf(url: URL, records: object[]): Response {
  const start = Number(url.searchParams.get('$skiptoken'));
  const end = start + pageSize;
  // A copy keeps `$select` and the rest of the query for the next page and leaves the call's own
  // address alone. Of three records the first page holds two and links to `$skiptoken` 2, the
  // second holds one and has no link.
  const next = new URL(url);
  next.searchParams.set('$skiptoken', String(end));
  return Response.json({ value: records.slice(start, end), ...(end < records.length && { '@odata.nextLink': next }) });
}

function recordOf(item: Item, url?: URL): object {
  const { id: driveId, itemPrefix } = drives[item.owner];
  const record = {
    id: itemPrefix + item.id,
    name: item.name,
    eTag: eTagOf(item),
    parentReference: { driveId },
    ...(item.content ? { file: {}, '@microsoft.graph.downloadUrl': `${downloadOrigin}/${item.id}` } : { folder: {} }),
  };
  const fields = url?.searchParams.get('$select');
  // The names must match whole keys, so the download address is included only if `$select` names
  // it in full.
  return fields ? selected(record, fields) : record;
}

function eTagOf({ id, version }: Item): string {
  return `"{${id}},${version}"`;
}
