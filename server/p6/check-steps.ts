import { messageOf } from '../../src/basics/errors';
import type { ConnectionCheck } from '../../src/interchange/team/connections';

export interface CheckStep {
  id: string;
  label: string;
  /** Tells what it found, and throws the sentence of a problem. */
  run: () => Promise<string | { warning: string; hint: string }>;
  /** What whoever reads the report can do about a problem. */
  hint?: (error: unknown) => string | undefined;
}

/** Takes steps until one fails. Those after it are listed too, as skipped. */
export async function takeSteps(steps: readonly CheckStep[]): Promise<ConnectionCheck> {
  const taken: ConnectionCheck['steps'] = [];
  let problem = '';
  for (const { id, label, run, hint } of steps) {
    if (problem) {
      taken.push({ id, status: 'skip', label, detail: 'Not tried.' });
      continue;
    }
    try {
      const found = await run();
      if (typeof found === 'string') taken.push({ id, status: 'ok', label, detail: found });
      else taken.push({ id, status: 'warn', label, detail: found.warning, hint: found.hint });
    } catch (error) {
      problem = `${label}: ${messageOf(error)}`;
      const advice = hint?.(error);
      taken.push({ id, status: 'fail', label, detail: messageOf(error), ...(advice && { hint: advice }) });
    }
  }
  return { ok: !problem, summary: problem || 'The connection works.', steps: taken };
}
