/*
 * Checks how a stored or imported value becomes a full record. Missing fields get defaults,
 * misfits are replaced and make the record unsound, unknown fields stay, and a value without
 * version 1 gives null.
 */
import { describe, expect, it } from 'vitest';
import { blank, readCourseSave } from './course-save';

const attempt = { tries: 1, ok: true, revealed: false };

describe('readCourseSave', () => {
  it('completes an early record and keeps what it does not know', () => {
    // It lacks most fields, has half a final result, and carries one field that is unknown.
    const early = { v: 1, name: 'Aisha', read: { L1: true }, master: { done: true }, later: { a: [1] } };
    const completed = { ...blank(), ...early, master: { done: true, best: 0 } };
    expect(readCourseSave(early)).toEqual({ save: completed, isSound: true });
    // Null in place of the counters is treated like none at all, so the record still counts as
    // sound.
    expect(readCourseSave({ ...early, M: null })).toEqual({ save: completed, isSound: true });
    expect(readCourseSave({ ...early, M: { floatRight: 3 } })?.save.M).toEqual({ ...blank().M, floatRight: 3 });
    // Known fields keep the order of the blank record, and unknown ones follow.
    expect(Object.keys(readCourseSave(early)!.save)).toEqual([...Object.keys(blank()), 'later']);
  });

  it.each([
    ['a map that is none', { read: null }, {}],
    ['a text that is none', { route: 5 }, {}],
    ['a number that is none', { xp: '<img src=x>' }, {}],
    ['a list of other things', { badges: [1] }, {}],
    ['counters that are none', { M: [] }, {}],
    ['some entries', { ans: { L1: null, L2: attempt, L3: { tries: 1 } } }, { ans: { L2: attempt } }],
    ['a best score that is markup', { drills: { DR1: '<img src=x>', DR2: 7 } }, { drills: { DR2: 7 } }],
    ['one field of the final', { master: { done: true, best: '30' } }, { master: { done: true, best: 0 } }],
    ['one counter', { M: { evmBest: null, esFast: true } }, { M: { ...blank().M, esFast: true } }],
  ])('replaces only %s', (_, misfit, repaired) => {
    // The name is there to show that a misfit elsewhere leaves it alone.
    const record = { v: 1, name: 'Aisha', ...misfit };
    expect(readCourseSave(record)).toEqual({ save: { ...blank(), name: 'Aisha', ...repaired }, isSound: false });
  });

  it('takes a choice or a best score that cannot be for none', () => {
    // The misfits here are still numbers, so they are dropped without making the record unsound: a
    // choice lies between 0 and 3, a kept score between 1 and 10.
    const record = { v: 1, decisions: { DC1: 0, DC2: 4, DC3: 1.5 }, drills: { DR1: 10, DR2: 0, DR3: 11 } };
    const save = { ...blank(), decisions: { DC1: 0 }, drills: { DR1: 10 } };
    expect(readCourseSave(record)).toEqual({ save, isSound: true });
  });

  it('cuts a name that would halt the page', () => {
    expect(readCourseSave({ v: 1, name: 'W'.repeat(5000) })?.save.name).toHaveLength(1000);
  });

  it.each([null, 1, 'text', [], {}, { v: 2 }, { v: '1' }])('refuses %j', (value) => {
    expect(readCourseSave(value)).toBeNull();
  });
});
