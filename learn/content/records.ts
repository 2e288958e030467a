/** The ids of the live calculators. */
export type CalculatorId =
  | 'wbs'
  | 'rel'
  | 'cpm'
  | 'cal'
  | 'hist'
  | 'pct'
  | 'scurve'
  | 'evm'
  | 'es'
  | 'dcma'
  | 'pert'
  | 'crash'
  | 'tia'
  | 'eot'
  | 'windows'
  | 'dollar';

/** The ids of the figures. */
export type FigureId =
  | 'lifecycle'
  | 'wbstree'
  | 'effort'
  | 'rel4'
  | 'floatchain'
  | 'calday'
  | 'levels'
  | 'baseline'
  | 'tworesource'
  | 'weightage'
  | 'datadate'
  | 'retained'
  | 'scurve'
  | 'twogaps'
  | 'evm3'
  | 'evmquad'
  | 'spiconverge'
  | 'esgap'
  | 'dcma'
  | 'montecarlo'
  | 'recovery'
  | 'fidic'
  | 'delaymatrix'
  | 'windows'
  | 'entitlement'
  | 'concurrency'
  | 'disruption'
  | 'claim10';

export type LevelNumber = 1 | 2 | 3 | 4;

/** A title, and what stands under it. */
type Titled = [title: string, text: string];

/**
 * A piece of a lesson or of a brief. Texts may hold <b>, <i>, <span class="mono"> and the entities of "<", ">" and "&";
 * headings are plain.
 */
export type LessonBlock =
  | { h: string }
  | { p: string }
  | { ul: string[] }
  | { ol: string[] }
  | { tbl: [head: string[], rows: string[][]] }
  | { ok: Titled }
  | { warn: Titled }
  | { tip: Titled }
  | { def: Titled }
  /** Who says it, and what. */
  | { say: Titled }
  /** Formulas, in which line breaks and spaces count. */
  | { fx: string }
  | { ig: FigureId }
  | { w: CalculatorId };

/** One of several answers is right; `a` is its place. */
export interface ChoiceQuestion {
  type: 'mcq';
  q: string;
  opts: string[];
  a: number;
}

/** A number is right when it lies within `tol` of `a`, 0.01 without one. */
export interface NumberQuestion {
  type: 'calc';
  q: string;
  a: number;
  tol?: number;
  unit?: string;
}

/** A question of the final assessment, which explains nothing. */
export type FinalQuestion = ChoiceQuestion | NumberQuestion;

/** The question of a lesson, with what follows a wrong answer and what explains the right one. */
type CheckQuestion = (ChoiceQuestion | NumberQuestion) & { hint: string; why: string };

export interface CourseLesson {
  /** "L1" to "L21"; progress is kept under it. */
  id: string;
  lvl: LevelNumber;
  t: string;
  sub: string;
  body: LessonBlock[];
  check: CheckQuestion;
}

/** A question of a level review, about the case of its brief. `why` explains the right answer. */
export type ReviewStage = (
  | ChoiceQuestion
  | NumberQuestion
  /** Several numbers, all within one tolerance. */
  | { type: 'calcs'; q: string; parts: { l: string; a: number }[]; tol?: number }
  /** Several questions with a choice each. */
  | { type: 'mcqs'; q: string; parts: { q: string; opts: string[]; a: number }[] }
  /** Exactly `pick` options are right; `a` holds their places. */
  | { type: 'multi'; q: string; opts: string[]; pick: number; a: number[] }
  /** Items to put in order; they stand here in the right one. */
  | { type: 'order'; q: string; items: string[] }
) & { why: string };

/** The review of a level: a worked case, and the questions about it. */
export interface LevelReview {
  /** "B1" to "B4"; the result is kept under it. */
  id: string;
  lvl: LevelNumber;
  /** In capitals. It is shown in lower case after its first letter, so it holds no abbreviation. */
  name: string;
  tag: string;
  intro: string;
  brief: LessonBlock[];
  stages: ReviewStage[];
}
