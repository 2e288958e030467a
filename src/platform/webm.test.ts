/*
 * A handmade recording is fed to TimedWebm, and the film that comes out is searched as a string of
 * hex digits. One test numbers the pictures by frames per second and cuts the input into pieces of
 * several sizes; the other keeps the noted times. Both rely on the writer giving every size eight
 * bytes, which lets plain patterns find the elements.
 */
import { expect, test } from 'vitest';
import { TimedWebm } from './webm';

const bytes = (text: string) =>
  Uint8Array.from(
    text
      .trim()
      .split(/\s+/)
      .map((byte) => Number.parseInt(byte, 16)),
  );

/** What a browser recorded: sizes left open, no length, and three pictures at 0, 7 and 300 ms, the last a new start. */
const recorded = bytes(`
  1a 45 df a3 83 42 82 80
  18 53 80 67 01 ff ff ff ff ff ff ff
  15 49 a9 66 01 00 00 00 00 00 00 07 2a d7 b1 83 0f 42 40
  16 54 ae 6b 85 ae 83 d7 81 01
  1f 43 b6 75 01 ff ff ff ff ff ff ff e7 81 00
  a3 85 81 00 00 80 aa
  a3 85 81 00 07 00 bb
  1f 43 b6 75 01 ff ff ff ff ff ff ff e7 82 01 2c
  a3 85 81 00 00 80 cc`);

/**
 * Matches a picture of five bytes: track 81, two bytes of time within the cluster, the flags, and
 * one byte of content.
 */
const picturesIn = (film: string) => [...film.matchAll(/a30100000000000005(81.{8})/g)].map(([, picture]) => picture);
const startsIn = (film: string) => [...film.matchAll(/1f43b67501.{14}e70100000000000008(.{16})/g)];

const hex = (content: Uint8Array) => Buffer.from(content).toString('hex');

// At 25 pictures per second the three stand at 0, 40 and 80 ms. The third starts a cluster at 80,
// so its own time is 0 again, while the second keeps 40, or 0028.
test('every picture gets its own time, whatever the pieces in which the recording comes', async () => {
  const films: string[] = [];
  for (const pieceSize of [1, 5, recorded.length]) {
    const webm = new TimedWebm(25);
    for (let at = 0; at < recorded.length; at += pieceSize) webm.add(recorded.slice(at, at + pieceSize));
    expect(webm.count).toBe(3);
    films.push(hex(new Uint8Array(await (await webm.film()).arrayBuffer())));
  }
  expect(new Set(films).size).toBe(1);
  const [film] = films;
  // The length of three pictures, 120 ms, as a float.
  expect(film).toContain(`44890100000000000008${hex(new Uint8Array(new Float64Array([120]).buffer).reverse())}`);
  expect(picturesIn(film)).toEqual(['81000080aa', '81002800bb', '81000080cc']);
  const starts = startsIn(film);
  expect(starts.map(([, time]) => Number.parseInt(time, 16))).toEqual([0, 80]);
  // A player jumps to the places that the cues name, counted from the first byte within the segment.
  const first = film.indexOf('18538067') + 24;
  // Two hex digits make a byte, so a place counts double in the string.
  const cues = [...film.matchAll(/f10100000000000008(.{16})/g)].map(([, place]) => Number.parseInt(place, 16));
  expect(cues.map((place) => first + 2 * place)).toEqual(starts.map(({ index }) => index));
});

test('pictures of a live recording keep the times that the browser noted', async () => {
  const webm = new TimedWebm(null);
  webm.add(recorded);
  expect(webm.lastMs).toBe(300);
  const film = hex(new Uint8Array(await (await webm.film()).arrayBuffer()));
  expect(picturesIn(film)).toEqual(['81000080aa', '81000700bb', '81000080cc']);
  expect(startsIn(film).map(([, time]) => Number.parseInt(time, 16))).toEqual([0, 300]);
});
