/*
 * Runs the training store against a stubbed `localStorage` and checks what it reads, writes and
 * takes over from other windows. Each test imports a fresh copy of the store through
 * `startedWith`, because the stored progress is read while the store is created. The stubs
 * therefore have to stand before the import.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

const key = 'vantrel.training.v1';

async function startedWith(stored?: string) {
  vi.resetModules();
  // Without an argument nothing is stored, which differs from a stored text "null".
  const items = new Map(stored === undefined ? [] : [[key, stored]]);
  vi.stubGlobal('localStorage', {
    getItem: (name: string) => items.get(name) ?? null,
    setItem: (name: string, text: string) => items.set(name, text),
  });
  // Receives the listeners that the store adds globally, so that a test can send them events.
  const browser = new EventTarget();
  vi.stubGlobal('addEventListener', browser.addEventListener.bind(browser));
  const { useTraining } = await import('./training-store');
  return {
    training: useTraining.getState,
    stored: () => JSON.parse(items.get(key) ?? 'null'),
    // A browser tells only the other windows of a change in storage, so the event is sent by hand,
    // after the new text is in place.
    storeElsewhere: (text: string) => {
      items.set(key, text);
      browser.dispatchEvent(Object.assign(new Event('storage'), { key }));
    },
  };
}

beforeEach(() => vi.resetModules());
afterEach(() => vi.unstubAllGlobals());

describe('the progress of the lessons', () => {
  // A step has to be a whole number: both "3" as text and 1.5 become 0. A `done` that is no record
  // becomes an empty one.
  it.each([
    ['nothing', undefined],
    ['null', 'null'],
    ['no JSON', '{"done":'],
    ['a number', '7'],
    ['values of other kinds', '{"done":5,"step":"3"}'],
    ['half a step', '{"done":[],"step":1.5}'],
  ])('begins anew with %s in the browser', async (_, text) => {
    const { training } = await startedWith(text);
    expect(training()).toMatchObject({ done: {}, lessonId: null, step: 0, catalog: false, minimized: false });
  });

  it('goes on after a reload, with the card open and the learning centre closed', async () => {
    const first = await startedWith('{"done":{"tour":true}}');
    first.training().start('cpm');
    first.training().go(3);
    first.training().setMinimized(true);
    first.training().openCatalog();
    // The open learning centre and the small card are not part of the kept progress, so neither is
    // stored.
    expect(first.stored()).toEqual({ done: { tour: true }, lessonId: 'cpm', step: 3 });

    const second = await startedWith(JSON.stringify(first.stored()));
    expect(second.training()).toMatchObject({
      done: { tour: true },
      lessonId: 'cpm',
      step: 3,
      catalog: false,
      minimized: false,
    });
  });

  it('marks a lesson as done only when it is finished', async () => {
    const { training, stored } = await startedWith();
    training().start('tour', 4);
    // Starting another lesson drops step 4 of the first and marks nothing as done.
    training().start('update');
    expect(training()).toMatchObject({ done: {}, lessonId: 'update', step: 0 });
    training().finish('update');
    training().exit();
    expect(stored()).toEqual({ done: { update: true }, lessonId: null, step: 0 });
    training().start('tour');
    training().reset();
    expect(stored()).toEqual({ done: {}, lessonId: null, step: 0 });
  });

  it('takes over what other windows have finished or forgotten, and goes on with its own lesson', async () => {
    const { training, stored, storeElsewhere } = await startedWith('{"done":{"tour":true}}');
    training().start('cpm', 3);
    // Only `done` is taken from the other window; its lesson "evm" and step 7 are ignored.
    storeElsewhere('{"done":{"tour":true,"update":true},"lessonId":"evm","step":7}');
    expect(training()).toMatchObject({ done: { tour: true, update: true }, lessonId: 'cpm', step: 3 });
    training().go(4);
    expect(stored()).toEqual({ done: { tour: true, update: true }, lessonId: 'cpm', step: 4 });
    // The incoming `done` replaces the own one instead of being merged, so "tour" and "update" are
    // gone before "cpm" is added.
    storeElsewhere('{"done":{},"lessonId":null,"step":0}');
    training().finish('cpm');
    expect(stored()).toEqual({ done: { cpm: true }, lessonId: 'cpm', step: 4 });
  });
});
