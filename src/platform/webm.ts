import { fileParts } from './files';

type Bytes = Uint8Array<ArrayBuffer>;

/** The elements of the format by their ids. */
const ids = {
  header: 0x1a45dfa3,
  segment: 0x18538067,
  info: 0x1549a966,
  timestampScale: 0x2ad7b1,
  duration: 0x4489,
  muxingApp: 0x4d80,
  writingApp: 0x5741,
  tracks: 0x1654ae6b,
  cues: 0x1c53bb6b,
  cuePoint: 0xbb,
  cueTime: 0xb3,
  cueTrackPositions: 0xb7,
  cueTrack: 0xf7,
  cueClusterPosition: 0xf1,
  cluster: 0x1f43b675,
  timestamp: 0xe7,
  picture: 0xa3,
};

/** Times within a cluster have 16 bits. */
const longestClusterMs = 30_000;

/** Pictures that follow each other. A player can begin with the first one, if that needs no other. */
interface Cluster {
  ms: number;
  isStart: boolean;
  bytes: Blob;
}

/**
 * Takes in a silent WebM video as a browser records it, and makes the same film with what the browser leaves out: its
 * length, and the places to which one can jump. Browsers note when each picture reached them; where that happened by
 * chance, a number of frames per second gives every picture its own time.
 */
export class TimedWebm {
  /** How many pictures have come so far. */
  count = 0;
  /** The time of the last of them in the film. */
  lastMs = 0;
  private readonly framesPerSecond: number | null;
  /** From where the browser counts the times of the pictures that are coming. */
  private notedMs = 0;
  private header: Bytes = new Uint8Array();
  private tracks: Bytes = new Uint8Array();
  private readonly clusters: Cluster[] = [];
  /** The pictures of the cluster that is not whole yet. */
  private newest = { ms: 0, isStart: false, pictures: [] as Bytes[] };
  /** The beginning of an element that has not come whole yet. */
  private rest: Bytes = new Uint8Array();

  constructor(framesPerSecond: number | null) {
    this.framesPerSecond = framesPerSecond;
  }

  add(recorded: Bytes): void {
    const bytes = joined([this.rest, recorded]);
    let start = 0;
    for (let element = elementAt(bytes, start); element; element = elementAt(bytes, start)) {
      const { id, body, end } = element;
      if (id === ids.header) this.header = bytes.slice(start, end);
      else if (id === ids.tracks) this.tracks = bytes.slice(start, end);
      else if (id === ids.timestamp) this.notedMs = numberIn(bytes.subarray(body, end));
      else if (id === ids.picture) this.addPicture(bytes.slice(body, end));
      start = end;
    }
    this.rest = bytes.slice(start);
  }

  /** The film. Fails with a sentence when the browser has no room for it. */
  film(): Promise<Blob> {
    this.endCluster();
    const { header, tracks, clusters, count, lastMs, framesPerSecond } = this;
    const info = element(
      ids.info,
      element(ids.timestampScale, whole(1_000_000)),
      element(ids.duration, float(framesPerSecond ? (count / framesPerSecond) * 1000 : lastMs)),
      element(ids.muxingApp, new TextEncoder().encode('Vantrel 4D')),
      element(ids.writingApp, new TextEncoder().encode('Vantrel 4D')),
    );
    // All numbers are of one length, so the cues are as long whatever they say.
    const lead = info.length + tracks.length;
    const cues = cuesOf(clusters, lead + cuesOf(clusters, 0).length);
    const size = clusters.reduce((sum, { bytes }) => sum + bytes.size, lead + cues.length);
    const file = fileParts();
    for (const part of [header, head(ids.segment, size), info, tracks, cues]) file.add(part);
    for (const { bytes } of clusters) file.add(bytes);
    return file.blob('video/webm');
  }

  /** A picture begins with its track, its time within the cluster, and its flags. */
  private addPicture(picture: Bytes): void {
    const view = new DataView(picture.buffer);
    const ms = this.framesPerSecond
      ? Math.round((this.count * 1000) / this.framesPerSecond)
      : this.notedMs + view.getInt16(1);
    this.count++;
    this.lastMs = ms;
    const isStart = (picture[3] & 0x80) !== 0;
    if (isStart || ms - this.newest.ms > longestClusterMs) {
      this.endCluster();
      this.newest = { ms, isStart, pictures: [] };
    }
    view.setInt16(1, ms - this.newest.ms);
    this.newest.pictures.push(element(ids.picture, picture));
  }

  /** Hands what is whole to the browser, which can move it to the disk. */
  private endCluster(): void {
    const { ms, isStart, pictures } = this.newest;
    if (pictures.length === 0) return;
    const bytes = element(ids.cluster, element(ids.timestamp, whole(ms)), ...pictures.splice(0));
    this.clusters.push({ ms, isStart, bytes: new Blob([bytes]) });
  }
}

/** Where the clusters lie from which a player can go on, counted from the start of the segment. */
function cuesOf(clusters: readonly Cluster[], firstAt: number): Bytes {
  let position = firstAt;
  const points: Bytes[] = [];
  for (const { ms, isStart, bytes } of clusters) {
    const place = element(
      ids.cueTrackPositions,
      element(ids.cueTrack, whole(1)),
      element(ids.cueClusterPosition, whole(position)),
    );
    if (isStart) points.push(element(ids.cuePoint, element(ids.cueTime, whole(ms)), place));
    position += bytes.size;
  }
  return element(ids.cues, ...points);
}

/** The element that begins at a place; null while it is not whole. Of a container, it is only the head. */
function elementAt(bytes: Bytes, start: number): { id: number; body: number; end: number } | null {
  const idLength = lengthAt(bytes, start);
  const sizeAt = start + idLength;
  const body = sizeAt + lengthAt(bytes, sizeAt);
  if (!(body <= bytes.length)) return null;
  const id = numberIn(bytes.subarray(start, sizeAt));
  if (id === ids.segment || id === ids.cluster) return { id, body, end: body };
  // The first bit that is set tells only how long the number is.
  const end = body + numberIn(bytes.subarray(sizeAt, body), 0xff >> (body - sizeAt));
  return end <= bytes.length ? { id, body, end } : null;
}

/** How many bytes the number at a place has; NaN where there is none. */
function lengthAt(bytes: Bytes, at: number): number {
  return at < bytes.length ? Math.clz32(bytes[at]) - 23 : Number.NaN;
}

function numberIn([first, ...others]: Bytes, bitsOfFirst = 0xff): number {
  return others.reduce((number, byte) => number * 256 + byte, first & bitsOfFirst);
}

function element(id: number, ...content: Bytes[]): Bytes {
  const size = content.reduce((sum, part) => sum + part.length, 0);
  return joined([head(id, size), ...content]);
}

/** An id as it stands, and a size in eight bytes. */
function head(id: number, size: number): Bytes {
  const bytes = new Uint8Array(12);
  const view = new DataView(bytes.buffer);
  view.setUint32(0, id);
  view.setBigUint64(4, BigInt(size) | (1n << 56n));
  return bytes.slice(Math.clz32(id) >> 3);
}

function whole(number: number): Bytes {
  const view = new DataView(new ArrayBuffer(8));
  view.setBigUint64(0, BigInt(number));
  return new Uint8Array(view.buffer);
}

function float(number: number): Bytes {
  const view = new DataView(new ArrayBuffer(8));
  view.setFloat64(0, number);
  return new Uint8Array(view.buffer);
}

function joined(parts: readonly Bytes[]): Bytes {
  const bytes = new Uint8Array(parts.reduce((sum, part) => sum + part.length, 0));
  let at = 0;
  for (const part of parts) {
    bytes.set(part, at);
    at += part.length;
  }
  return bytes;
}
