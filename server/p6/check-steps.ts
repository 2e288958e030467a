import type { ConnectionCheck } from '../../src/interchange/team/connections';
import { P6Failure } from './failure';

export interface CheckStep {
  id: string;
  label: string;
  /** Tells what it found. A `P6Failure` fails the step, with its hint. */
  run: () => Promise<string | { warning: string; hint: string }>;
}

/** Takes steps until one fails. Those after it are listed too, as skipped. */
export async function takeSteps(steps: readonly CheckStep[]): Promise<ConnectionCheck> {
  const taken: ConnectionCheck['steps'] = [];
  let problem = '';
  for (const { id, label, run } of steps) {
    if (problem) {
      taken.push({ id, status: 'skip', label, detail: 'Not tried.' });
      continue;
    }
    try {
      const found = await run();
      if (typeof found === 'string') taken.push({ id, status: 'ok', label, detail: found });
      else taken.push({ id, status: 'warn', label, detail: found.warning, hint: found.hint });
    } catch (error) {
      if (!(error instanceof P6Failure)) throw error;
      const { sentence, hint } = error;
      problem = `${label}: ${sentence}`;
      taken.push({ id, status: 'fail', label, detail: sentence, ...(hint && { hint }) });
    }
  }
  return { ok: !problem, summary: problem || 'The connection works.', steps: taken };
}
