/*
 * Answers Google Drive v3 requests out of the plain values in a `Drive`, which each call is given
 * and may change. `answerAsGoogle` first takes up a running upload, then finds the caller by token
 * and branches on path and method. A resumable upload spans several calls, and its state waits in
 * `drive.uploads` between them. Items leave as records cut down to the requested `fields`.
 * Failures are thrown as `Refusal`, which `driveFetch` turns into a response.
 */
import {
  type Account,
  accounts,
  addItem,
  beginUpload,
  type Call,
  callerOf,
  canSee,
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

const folderType = 'application/vnd.google-apps.folder';

/** Answers as Google Drive v3 does: without preconditions, and with any number of files of one name. */
export function answerAsGoogle(drive: Drive, call: Call): Response {
  const { method, url } = call;
  const uploadId = url.searchParams.get('upload_id');
  // Must come before `callerOf`: the parts of an upload need no token, because `beginUpload` has
  // stored the account.
  if (uploadId) return continueUpload(drive, call, uploadId);

  const account = callerOf('gdrive', drive, call);
  if (url.pathname === '/drive/v3/about') {
    return Response.json({ user: { emailAddress: accounts[account].email, displayName: accounts[account].name } });
  }
  // "/upload/drive/v3/files/i5x2" gives "/upload" and "i5x2". Without a match all three are
  // undefined, which ends in the 404 below.
  const [path, isUpload, fileId] = url.pathname.match(/^(\/upload)?\/drive\/v3\/files(?:\/([^/]+))?$/) ?? [];
  // Everything here counts as lying on a shared drive.
  if (!path || url.searchParams.get('supportsAllDrives') !== 'true') throw new Refusal(404, 'Not found.');
  const file = fileId ? visibleItem(drive, account, fileId) : undefined;
  const fields = url.searchParams.get('fields');

  if (isUpload && method === (file ? 'PATCH' : 'POST')) return upload(drive, call, account, file);
  if (!file && method === 'GET') return search(drive, account, url.searchParams);
  if (!file && method === 'POST') {
    const metadata = jsonBodyOf(call);
    // An empty Blob, not null, since `typeOf` takes an item without content for a folder.
    const content = metadata.mimeType === folderType ? null : new Blob([]);
    return answerWith(addItem(drive, { ...placeOf(drive, account, metadata), owner: account, content }), fields);
  }
  if (file && method === 'GET') {
    return url.searchParams.get('alt') === 'media' ? new Response(file.content) : answerWith(file, fields);
  }
  if (file && method === 'PATCH') {
    return answerWith(Object.assign(file, { trashed: jsonBodyOf(call).trashed, version: file.version + 1 }), fields);
  }
  throw new Refusal(405, 'The method is not allowed.');
}

function search(drive: Drive, account: Account, query: URLSearchParams): Response {
  const tests = testsOf(query.get('q') ?? '', account);
  // Without this parameter the search does not fail but finds nothing.
  const items = query.get('includeItemsFromAllDrives') === 'true' ? [...drive.items.values()] : [];
  // The map keeps the order of insertion, so reversing puts the newest first. The sort by name is
  // stable and leaves files of one name in that order.
  const found = items.filter((item) => canSee(drive, account, item) && tests.every((test) => test(item))).reverse();
  if (query.get('orderBy') === 'name') found.sort((a, b) => a.name.localeCompare(b.name));

  const fields = query.get('fields') ?? '';
  // A page token is the index of the next item. The first request has none, and `Number(null)` is
  // 0. Five finds come as pages from 0, 2 and 4, the last without a token.
  const start = Number(query.get('pageToken'));
  const end = start + pageSize;
  return Response.json({
    files: found.slice(start, end).map((item) => recordOf(item, fields.match(/files\((.*)\)/)?.[1])),
    ...(end < found.length && fields.includes('nextPageToken') && { nextPageToken: String(end) }),
  });
}

/** The conditions of a search such as "'team' in parents and name='O\'Neil'". */
function testsOf(query: string, account: Account): ((item: Item) => boolean)[] {
  const text = String.raw`'((?:[^'\\]|\\['\\])*)'`;
  // Each pattern needs exactly one capturing group, because `value` is read from it. That is why
  // `sharedWithMe` stands in brackets although its test ignores the value.
  const terms: [string, (item: Item, value: string) => boolean][] = [
    [`${text} in parents`, (item, id) => item.parentId === (id === 'root' ? account : id)],
    [`name=${text}`, (item, name) => item.name === name],
    [`mimeType=${text}`, (item, type) => typeOf(item) === type],
    [`mimeType!=${text}`, (item, type) => typeOf(item) !== type],
    ['trashed=(true|false)', (item, flag) => String(item.trashed) === flag],
    ['(sharedWithMe)', (item) => isSharedWith(account, item)],
  ];
  if (query === '') return [];
  for (const [pattern, holds] of terms) {
    // The term includes the " and " after it, so cutting it off leaves the next condition at the
    // start. "'team' in parents and trashed=false" loses 22 characters and goes on as
    // "trashed=false".
    const [term, value] = query.match(`^${pattern}(?: and |$)`) ?? [];
    if (term)
      return [(item) => holds(item, value.replace(/\\(.)/g, '$1')), ...testsOf(query.slice(term.length), account)];
  }
  throw new Refusal(400, `Invalid query: ${query}`);
}

function upload(drive: Drive, call: Call, account: Account, file: Item | undefined): Response {
  const uploadType = call.url.searchParams.get('uploadType');
  const fields = call.url.searchParams.get('fields');
  if (uploadType === 'resumable') {
    const place = file
      ? { parentId: file.parentId!, name: file.name, fileId: file.id }
      : placeOf(drive, account, jsonBodyOf(call));
    // The address already has a query, as `uploadType` was read from it, so "&" can join the id
    // on.
    const Location = `${call.url.href}&upload_id=${beginUpload(drive, { ...place, account, fields })}`;
    return new Response(null, { headers: { Location } });
  }
  if (call.body.length > 5 * 1024 * 1024) throw new Refusal(413, 'The request is too large.');
  if (file && uploadType === 'media') return answerWith(rewrite(file, new Blob([call.body])), fields);
  // From here on only a new file is possible: "media" replaces content, "multipart" creates.
  if (file || uploadType !== 'multipart') throw new Refusal(400, 'Invalid upload type.');

  const boundary = call.headers.get('Content-Type')?.match(/^multipart\/related; boundary=(\w+)$/)?.[1];
  const part = `--${boundary}\r\nContent-Type: application/json[^\r]*\r\n\r\n(.*)\r\n`;
  // Exactly two JSON parts must fill the body: first the metadata, then the content. The "s" flag
  // lets the content run over several lines.
  const parts = new TextDecoder().decode(call.body).match(new RegExp(`^${part}${part}--${boundary}--$`, 's'));
  if (!parts) throw new Refusal(400, 'Malformed multipart body.');
  const place = placeOf(drive, account, JSON.parse(parts[1]));
  return answerWith(addItem(drive, { ...place, owner: account, content: new Blob([parts[2]]) }), fields);
}

function continueUpload(drive: Drive, call: Call, uploadId: string): Response {
  // For an unknown id `delete` returns false, and `receivePart` then refuses with 404.
  if (call.method === 'DELETE' && drive.uploads.delete(uploadId)) return new Response(null, { status: 499 });
  const { upload, isComplete } = receivePart(drive, uploadId, call, 256 * 1024);
  const { account, parentId, name, fileId, fields, received } = upload;
  // Of a first part of 512 KiB only 256 KiB stay, and the answer says "bytes=0-262143". The client
  // must go on from byte 262144, since `receivePart` compares the start with the size kept. A part
  // of 256 KiB or less is kept whole.
  if (!isComplete) {
    // Google may keep less of a part than it was sent, and says so.
    if (call.body.length > 256 * 1024) upload.received = received.slice(0, -256 * 1024);
    return new Response(null, { status: 308, headers: { Range: `bytes=0-${upload.received.size - 1}` } });
  }
  if (fileId) return answerWith(rewrite(visibleItem(drive, account, fileId), received), fields);
  // No look for the same name here: a second upload of one name makes a second file.
  return answerWith(addItem(drive, { parentId, name, owner: account, content: received }), fields);
}

/**
 * Only the first parent counts. "root" becomes the account, which is the id of its top folder, and
 * a parent out of the account's sight ends in 404.
 */
function placeOf(drive: Drive, account: Account, { name, parents }: { name: string; parents: string[] }) {
  return { name, parentId: visibleItem(drive, account, parents[0] === 'root' ? account : parents[0]).id };
}

function answerWith(item: Item, fields?: string | null): Response {
  return Response.json(recordOf(item, fields));
}

function recordOf(item: Item, fields?: string | null): object {
  const { id, name, version, serial } = item;
  // The serial counts as milliseconds, so later items have later times: serial 5 gives
  // 2026-01-01T00:00:00.005Z.
  const createdTime = new Date(Date.UTC(2026, 0) + serial).toISOString();
  return selected(
    { id, name, mimeType: typeOf(item), version: String(version), createdTime },
    fields ?? 'id,name,mimeType',
  );
}

function typeOf({ content }: Item): string {
  return content ? 'application/json' : folderType;
}
