import { aFlag, aNumberFrom, aText, aTime, isRecord, oneOf, type Shape } from '../../src/basics/shapes';
import type { Time } from '../../src/basics/time';

/** How far the check of a lesson has got. */
export interface CheckAttempt {
  tries: number;
  ok: boolean;
  revealed: boolean;
}

export interface DefectResult {
  score: number;
  perfect: boolean;
}

interface SequenceResult {
  done: boolean;
  perfect: boolean;
}

/** A level review that has been completed, and how long that took the last time. */
interface ReviewResult {
  done: boolean;
  hearts: number;
  secs: number;
}

interface FinalResult {
  done: boolean;
  best: number;
  /** When it was passed for the first time. Early records do not tell. */
  passedAt?: Time;
}

/** What the learner has shown to be able to do. Nothing displays it; it travels in the progress file. */
export interface SkillCounters {
  floatRight: number;
  floatWrong: number;
  pathRight: number;
  evmRun: number;
  evmBest: number;
  sCurveBest: number;
  calRight: number;
  seqPerfect: number;
  esFast: boolean;
  defectPerfect: boolean;
  relRight: number;
  dcmaRight: number;
  pertClean: boolean;
  crashClean: boolean;
  strongDecisions: Record<string, number>;
  revealsByLevel: Record<string, number>;
  firstTryByLevel: Record<string, number>;
  bossFailed: Record<string, number>;
}

/**
 * All progress, in the order in which it is written. Points, badges, the streak and the hearts are left from a game that
 * the course once was: they keep their defaults, and what an old progress file holds of them.
 */
export interface CourseSave {
  v: 1;
  xp: number;
  name: string;
  read: Record<string, true>;
  ans: Record<string, CheckAttempt>;
  widgets: Record<string, true>;
  defects: Record<string, DefectResult>;
  seqs: Record<string, SequenceResult>;
  decisions: Record<string, number>;
  drills: Record<string, number>;
  bosses: Record<string, ReviewResult>;
  master: FinalResult;
  badges: string[];
  streak: { n: number; last: string };
  route: string;
  M: SkillCounters;
}

export function blank(): CourseSave {
  return {
    v: 1,
    xp: 0,
    name: '',
    read: {},
    ans: {},
    widgets: {},
    defects: {},
    seqs: {},
    decisions: {},
    drills: {},
    bosses: {},
    master: { done: false, best: 0 },
    badges: [],
    streak: { n: 0, last: '' },
    route: 'home',
    M: {
      floatRight: 0,
      floatWrong: 0,
      pathRight: 0,
      evmRun: 0,
      evmBest: 0,
      sCurveBest: 0,
      calRight: 0,
      seqPerfect: 0,
      esFast: false,
      defectPerfect: false,
      relRight: 0,
      dcmaRight: 0,
      pertClean: false,
      crashClean: false,
      strongDecisions: {},
      revealsByLevel: {},
      firstTryByLevel: {},
      bossFailed: {},
    },
  };
}

/**
 * A stored or imported record, completed with the defaults, and whether all of it fitted. A field of the wrong kind gets
 * its default, and a misshapen entry of a map is dropped. Fields that the course does not know stay. Null when the value
 * is no record of this version.
 */
export function readCourseSave(value: unknown): { save: CourseSave; isSound: boolean } | null {
  if (!isRecord(value) || value.v !== 1) return null;
  let isSound = true;
  // Early records have no counters, or nothing in their place.
  const { M, ...rest } = value;
  const save = fields(M ? value : rest, blank(), () => {
    isSound = false;
  });
  return { save: save as CourseSave, isSound };
}

/** Takes a value from outside, and its default; undefined when it cannot be used. What it has to leave out, it reports. */
type Reader = (given: unknown, standard: unknown, onMisfit: () => void) => unknown;

const aNumber = aNumberFrom(-Number.MAX_VALUE, Number.MAX_VALUE);
const isTrue = oneOf([true]);

/** A record with such fields, and whatever else it has. */
const withFields =
  (shapes: Record<string, Shape<unknown>>): Shape<object> =>
  (value) =>
    isRecord(value) && Object.entries(shapes).every(([name, shape]) => shape(value[name]) !== undefined)
      ? value
      : undefined;

/** A map without the entries of another shape. One that the course has no use for, though it is a number, goes unreported. */
const mapOf =
  (shape: Shape<unknown>, meant: Shape<unknown> = shape): Reader =>
  (given, _, onMisfit) => {
    if (!isRecord(given)) return undefined;
    const entries = Object.entries(given);
    if (entries.some(([, entry]) => shape(entry) === undefined)) onMisfit();
    return Object.fromEntries(entries.filter(([, entry]) => meant(entry) !== undefined));
  };

/** A record over its defaults. */
const recordOf =
  <Fields>(readers: Record<keyof Fields & string, Reader>): Reader =>
  (given, standard, onMisfit) => {
    if (!isRecord(given) || !isRecord(standard)) return undefined;
    const result = { ...standard, ...given };
    for (const [name, read] of Object.entries<Reader>(readers)) {
      if (!Object.hasOwn(given, name)) continue;
      const value = read(given[name], standard[name], onMisfit);
      if (value === undefined) onMisfit();
      result[name] = value ?? standard[name];
    }
    return result;
  };

const fields = recordOf<CourseSave>({
  v: aNumber,
  xp: aNumber,
  // Fields for text, and the certificate, come to a halt over megabytes.
  name: (given) => aText(given)?.slice(0, 1000),
  read: mapOf(isTrue),
  ans: mapOf(withFields({ tries: aNumber, ok: aFlag, revealed: aFlag })),
  widgets: mapOf(isTrue),
  defects: mapOf(withFields({ score: aNumber, perfect: aFlag })),
  // Older records say nothing of a sequence that was not perfect.
  seqs: mapOf(withFields({ done: aFlag, perfect: (value = false) => aFlag(value) })),
  // One of four options, and a score out of ten.
  decisions: mapOf(aNumber, oneOf([0, 1, 2, 3])),
  drills: mapOf(aNumber, oneOf([1, 2, 3, 4, 5, 6, 7, 8, 9, 10])),
  bosses: mapOf(withFields({ done: aFlag, hearts: aNumber, secs: aNumber })),
  master: recordOf<FinalResult>({ done: aFlag, best: aNumber, passedAt: aTime }),
  badges: (given) => (Array.isArray(given) && given.every((id) => aText(id) !== undefined) ? given : undefined),
  streak: recordOf<CourseSave['streak']>({ n: aNumber, last: aText }),
  route: aText,
  M: recordOf<SkillCounters>({
    floatRight: aNumber,
    floatWrong: aNumber,
    pathRight: aNumber,
    evmRun: aNumber,
    evmBest: aNumber,
    sCurveBest: aNumber,
    calRight: aNumber,
    seqPerfect: aNumber,
    esFast: aFlag,
    defectPerfect: aFlag,
    relRight: aNumber,
    dcmaRight: aNumber,
    pertClean: aFlag,
    crashClean: aFlag,
    strongDecisions: mapOf(aNumber),
    revealsByLevel: mapOf(aNumber),
    firstTryByLevel: mapOf(aNumber),
    bossFailed: mapOf(aNumber),
  }),
});
