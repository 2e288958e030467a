import { isRecord } from '../../src/basics/shapes';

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

export interface SequenceResult {
  done: boolean;
  perfect: boolean;
}

/** A level review that has been completed, and how long that took the last time. */
export interface ReviewResult {
  done: boolean;
  hearts: number;
  secs: number;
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
  master: { done: boolean; best: number };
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
 * A stored or imported record, completed with the defaults, and the names of what did not fit: a field of another kind
 * gets its default, and a misshapen entry of a map is dropped. Fields that the course does not know stay. Null when the
 * value is no record of this version.
 */
export function readCourseSave(value: unknown): { save: CourseSave; misfits: string[] } | null {
  if (!isRecord(value) || value.v !== 1) return null;
  const misfits: string[] = [];
  // A record without counters comes from an early version.
  const { M, ...rest } = value;
  const save = fitted(blank(), rest, fields, '', misfits);
  return { save: { ...save, M: M ? fitted(save.M, M, counters, 'M.', misfits) : save.M }, misfits };
}

type Check = (value: unknown) => boolean;

/** What a field may hold. Of a map, each entry is checked by itself. */
type Kind = Check | { entries: Check };

const aText: Check = (value) => typeof value === 'string';
const aFlag: Check = (value) => typeof value === 'boolean';
const aNumber: Check = (value) => Number.isFinite(value);
const isTrue: Check = (value) => value === true;

const recordOf =
  (kinds: Record<string, Check>): Check =>
  (value) =>
    isRecord(value) && Object.entries(kinds).every(([name, isFit]) => isFit(value[name]));

const fields: Record<Exclude<keyof CourseSave, 'M'>, Kind> = {
  v: aNumber,
  xp: aNumber,
  name: aText,
  read: { entries: isTrue },
  ans: { entries: recordOf({ tries: aNumber, ok: aFlag, revealed: aFlag }) },
  widgets: { entries: isTrue },
  defects: { entries: recordOf({ score: aNumber, perfect: aFlag }) },
  // Older records say nothing of a sequence that was not perfect.
  seqs: { entries: recordOf({ done: aFlag, perfect: (value) => value === undefined || aFlag(value) }) },
  decisions: { entries: aNumber },
  drills: { entries: aNumber },
  bosses: { entries: recordOf({ done: aFlag, hearts: aNumber, secs: aNumber }) },
  master: recordOf({ done: aFlag, best: aNumber }),
  badges: (value) => Array.isArray(value) && value.every(aText),
  streak: recordOf({ n: aNumber, last: aText }),
  route: aText,
};

const counters: Record<keyof SkillCounters, Kind> = {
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
  strongDecisions: { entries: aNumber },
  revealsByLevel: { entries: aNumber },
  firstTryByLevel: { entries: aNumber },
  bossFailed: { entries: aNumber },
};

/** The given values over the defaults, as far as they are of the right kinds. */
function fitted<Fields extends object>(
  defaults: Fields,
  given: unknown,
  kinds: Record<string, Kind>,
  prefix: string,
  misfits: string[],
): Fields {
  if (!isRecord(given)) {
    misfits.push(prefix.replace('.', ''));
    return defaults;
  }
  const result: Record<string, unknown> = { ...defaults, ...given };
  for (const [name, kind] of Object.entries(kinds)) {
    if (!Object.hasOwn(given, name)) continue;
    const value = given[name];
    if (typeof kind === 'function' ? kind(value) : isRecord(value) && Object.values(value).every(kind.entries))
      continue;
    misfits.push(prefix + name);
    result[name] =
      typeof kind !== 'function' && isRecord(value)
        ? Object.fromEntries(Object.entries(value).filter(([, entry]) => kind.entries(entry)))
        : defaults[name as keyof Fields];
  }
  return result as Fields;
}
