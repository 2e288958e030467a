import type { CloudProvider } from '../../src/storage/cloud/cloud-client';

export const accounts = {
  ana: { email: 'ana@example.com', name: 'Ana Ruiz' },
  ben: { email: 'ben@example.com', name: 'Ben Okafor' },
};

export type Account = keyof typeof accounts;

/** All that a provider keeps, as plain values that a browser database can hold. */
export interface Drive {
  items: Map<string, Item>;
  uploads: Map<string, Upload>;
  /** Counts up for each new id, and tells the age of items. */
  serial: number;
  /** Only tokens of this generation are valid. */
  tokenGeneration: number;
}

export interface Item {
  id: string;
  name: string;
  /** Null for the top of an account's drive, whose id is the account. */
  parentId: string | null;
  owner: Account;
  /** Null for a folder. */
  content: Blob | null;
  version: number;
  serial: number;
  trashed: boolean;
}

/** A large file on its way. */
interface Upload {
  account: Account;
  parentId: string;
  name: string;
  /** The file whose content it replaces, where the provider goes by id. */
  fileId?: string;
  mustBeNew?: boolean;
  fields?: string | null;
  received: Blob;
}

/** A request with its body read. */
export interface Call {
  method: string;
  url: URL;
  headers: Headers;
  body: Uint8Array<ArrayBuffer>;
}

/** Ends a request with a failing status. */
export class Refusal extends Error {
  readonly status: number;

  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}

/** Far fewer than the providers give, so that a client that reads only one page is found out. */
export const pageSize = 2;

/** Ana's folder, in which Ben may work too. */
export const teamFolder = { id: 'team', name: 'Site team' };

export function newDrive(): Drive {
  const drive: Drive = { items: new Map(), uploads: new Map(), serial: 0, tokenGeneration: 0 };
  addItem(drive, { id: 'ana', name: 'root', parentId: null, owner: 'ana', content: null });
  addItem(drive, { id: 'ben', name: 'root', parentId: null, owner: 'ben', content: null });
  addItem(drive, { ...teamFolder, parentId: 'ana', owner: 'ana', content: null });
  return drive;
}

export function addItem(drive: Drive, fields: Pick<Item, 'name' | 'parentId' | 'owner' | 'content'> & Partial<Item>) {
  const serial = ++drive.serial;
  // The order of ids says nothing about age.
  const item: Item = { id: `i${(serial * 7919) % 10007}x${serial}`, version: 1, serial, trashed: false, ...fields };
  drive.items.set(item.id, item);
  return item;
}

export function rewrite(item: Item, content: Blob): Item {
  return Object.assign(item, { content, version: item.version + 1 });
}

/** The item, when it lies in the account's own drive or in the team's folder. */
export function visibleItem(drive: Drive, account: Account, id: string): Item {
  const item = drive.items.get(id);
  if (!item || !canSee(drive, account, item)) throw new Refusal(404, `Not found: ${id}`);
  return item;
}

export function canSee(drive: Drive, account: Account, item: Item): boolean {
  if (item.id === account || item.id === teamFolder.id) return true;
  const parent = drive.items.get(item.parentId ?? '');
  return parent !== undefined && canSee(drive, account, parent);
}

export function isSharedWith(account: Account, item: Item): boolean {
  return item.id === teamFolder.id && item.owner !== account;
}

export function tokenFor(provider: CloudProvider, account: Account, generation = 0): string {
  return `${provider}.${account}.${generation}`;
}

/** The account whose valid token a request carries. */
export function callerOf(provider: CloudProvider, drive: Drive, { headers }: Call): Account {
  const isCaller = (account: Account) =>
    headers.get('Authorization') === `Bearer ${tokenFor(provider, account, drive.tokenGeneration)}`;
  const caller = (Object.keys(accounts) as Account[]).find(isCaller);
  if (!caller) throw new Refusal(401, 'The access token is missing or has expired.');
  return caller;
}

export function jsonBodyOf({ headers, body }: Call) {
  if (!headers.get('Content-Type')?.startsWith('application/json')) throw new Refusal(400, 'JSON is expected.');
  return JSON.parse(new TextDecoder().decode(body));
}

export function beginUpload(drive: Drive, upload: Omit<Upload, 'received'>): string {
  const id = `u${++drive.serial}`;
  drive.uploads.set(id, { ...upload, received: new Blob([]) });
  return id;
}

/** Takes a part, which must follow the last and, unless it ends the file, be a multiple of the unit. */
export function receivePart(drive: Drive, uploadId: string, { headers, body }: Call, unit: number) {
  const upload = drive.uploads.get(uploadId);
  if (!upload) throw new Refusal(404, 'The upload has expired.');
  const range = headers.get('Content-Range')?.match(/^bytes (\d+)-(\d+)\/(\d+)$/) ?? [];
  const [, first, last, size] = range.map(Number);
  const isComplete = last + 1 === size;
  if (first !== upload.received.size || last - first + 1 !== body.length) throw new Refusal(416, 'Wrong range.');
  if (!isComplete && body.length % unit !== 0) throw new Refusal(400, `A part must be a multiple of ${unit} bytes.`);
  upload.received = new Blob([upload.received, body]);
  if (isComplete) drive.uploads.delete(uploadId);
  return { upload, isComplete };
}

/** Only the fields that a list such as "id,name" asks for. */
export function selected(record: object, fields: string): object {
  return Object.fromEntries(Object.entries(record).filter(([field]) => fields.split(',').includes(field)));
}
