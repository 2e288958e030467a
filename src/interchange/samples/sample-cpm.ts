import { entryOf } from '../../basics/grouping';
import type { SampleLink } from './sample-xer';

/** An activity in whole working days. */
export interface SampleWork {
  code: string;
  /** 0 makes a milestone. */
  d: number;
  /** Days that the work takes longer than its baseline says. */
  delay?: number;
  /** A code alone is a link from finish to start without lag. */
  preds?: readonly (string | readonly [code: string, type: 'FS' | 'SS' | 'FF', lagDays: number])[];
}

/** Early start, early finish and total float by code, in working days from the start of the project. */
export type SampleDays = Record<'es' | 'ef' | 'tf', ReadonlyMap<string, number>>;

export function sampleLinksInto({ code, preds = [] }: SampleWork): Required<SampleLink>[] {
  return preds.map((pred) => (typeof pred === 'string' ? [pred, code, 'FS', 0] : [pred[0], code, pred[1], pred[2]]));
}

/**
 * The dates that a sample "was exported with". This is deliberately not the engine: like those of any imported file,
 * they stay what they are when the engine changes, and some floats settle only with the first scheduling run.
 */
export function sampleCpm(acts: readonly SampleWork[], withDelays: boolean): SampleDays {
  const byCode = new Map(acts.map((act) => [act.code, act]));
  const days = (code: string) => byCode.get(code)!.d + (withDelays ? (byCode.get(code)!.delay ?? 0) : 0);

  const es = new Map<string, number>();
  const earlyStart = (code: string): number =>
    entryOf(es, code, () => {
      const bounds = sampleLinksInto(byCode.get(code)!).map(([pred, , type, lag]) => {
        if (!byCode.has(pred)) throw new Error(`Unknown predecessor ${pred} of ${code}`);
        const start = earlyStart(pred) + lag;
        return type === 'SS' ? start : start + days(pred) - (type === 'FS' ? 0 : days(code));
      });
      return Math.max(0, ...bounds);
    });
  const ef = new Map(acts.map(({ code }) => [code, earlyStart(code) + days(code)]));

  const end = Math.max(...ef.values());
  const lf = new Map(acts.map(({ code }) => [code, end]));
  const lateStart = (code: string) => lf.get(code)! - days(code);
  const links = acts.flatMap(sampleLinksInto);
  for (const { code } of acts.toSorted((a, b) => earlyStart(b.code) - earlyStart(a.code))) {
    for (const [pred, successor, type, lag] of links) {
      if (pred !== code) continue;
      const bound = type === 'FF' ? lf.get(successor)! : lateStart(successor) + (type === 'SS' ? days(code) : 0);
      lf.set(code, Math.min(lf.get(code)!, bound - lag));
    }
  }
  return { es, ef, tf: new Map(acts.map(({ code }) => [code, Math.max(0, lateStart(code) - earlyStart(code))])) };
}
