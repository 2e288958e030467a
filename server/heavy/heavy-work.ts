import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import { takingTurns } from '../../src/basics/turns';
import { Refusal } from '../http/route';
import { codeOf } from '../log';
import type { WorkerAnswer, WorkerTask } from './worker';
import type { Works } from './works';

/** Does some work in a thread of its own, so that the server answers others meanwhile. */
export type HeavyWork = <Name extends keyof Works>(
  name: Name,
  ...values: Parameters<Works[Name]>
) => Promise<Awaited<ReturnType<Works[Name]>>>;

export function heavyWork(workerFile: URL): HeavyWork {
  // Reading a large project takes most of a gigabyte.
  const inTurn = takingTurns(2);
  // In a queue of their own, so that a P6 that does not answer holds up no save.
  const inTurnForP6 = takingTurns(4);
  return (name, ...values) => {
    const wait = name.startsWith('p6') ? inTurnForP6 : inTurn;
    return wait(() => inWorker(workerFile, { name, values })) as Promise<never>;
  };
}

async function inWorker(workerFile: URL, workerData: WorkerTask): Promise<unknown> {
  const worker = new Worker(workerFile, { workerData, resourceLimits: { maxOldGenerationSizeMb: 2048 } });
  try {
    const [answer] = (await once(worker, 'message')) as [WorkerAnswer];
    if ('result' in answer) return answer.result;
    throw new Refusal(answer.status, answer.sentence);
  } catch (error) {
    throw codeOf(error) === 'ERR_WORKER_OUT_OF_MEMORY' ? tooLarge() : error;
  } finally {
    await worker.terminate();
  }
}

export function tooLarge(): Refusal {
  return new Refusal(413, 'The server cannot take this project: it is too large.');
}
