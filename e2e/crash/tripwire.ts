/** What a page passes while it stores something: steps of long work, answers within a transaction, and its end. */
export type Mark = 'step' | 'answer' | 'committed';

/** A moment that is the same on a slow machine as on a quick one. */
export interface Moment {
  mark: Mark;
  /** 1 for the first such mark. */
  count: number;
  /** The page goes on for so long, in which it lets the database commit. */
  afterMs?: number;
}

/** What a work passes when nothing disturbs it. */
export interface Course extends Record<Mark, number> {
  commitMs: number;
}

interface Tripwire {
  /**
   * Counts the marks from now on. At the moment, and at the latest when the work is stored, the page shows an alert, which
   * stops it dead and names the mark.
   */
  arm: (moment: Moment | null) => void;
  course: Course;
  /** The autosave waits for this in place of its two seconds, so it never comes between by chance. */
  autosave: () => void;
}

declare global {
  var tripwire: Tripwire;
}

/** Runs in the page before the application. */
export function layTripwire(): void {
  const course: Course = { step: 0, answer: 0, committed: 0, commitMs: 0 };
  let awaited: Moment | null = null;
  const pass = (mark: Mark) => {
    // What the page does with a project that it has stored is no part of storing it.
    if (course.committed > 0) return;
    course[mark]++;
    if (!awaited) return;
    const isThere = awaited.mark === mark && awaited.count === course[mark];
    if (mark === 'committed' || (isThere && awaited.afterMs === undefined)) alert(mark);
    else if (isThere) setTimeout(alert, awaited.afterMs, mark);
  };

  const generators = Object.getPrototypeOf(function* () {}).prototype;
  const { next } = generators;
  generators.next = function (value: unknown) {
    pass('step');
    return next.call(this, value);
  };

  const { transaction } = IDBDatabase.prototype;
  IDBDatabase.prototype.transaction = function (stores, mode, options) {
    const begun = transaction.call(this, stores, mode, options);
    if (mode !== 'readwrite') return begun;
    let answeredAt = 0;
    const onAnswer = () => {
      answeredAt = performance.now();
      pass('answer');
    };
    begun.addEventListener('success', onAnswer, { capture: true });
    begun.addEventListener('complete', () => {
      course.commitMs = performance.now() - answeredAt;
      pass('committed');
    });
    return begun;
  };

  const autosaves: (() => void)[] = [];
  const startTimer = window.setTimeout;
  Object.assign(window, {
    setTimeout: (due: () => void, ms: number) => (ms === 2000 ? -autosaves.push(due) : startTimer(due, ms)),
  });

  globalThis.tripwire = {
    course,
    arm: (moment) => {
      Object.assign(course, { step: 0, answer: 0, committed: 0 });
      awaited = moment;
    },
    autosave: () => {
      for (const due of autosaves.splice(0)) due();
    },
  };
}
