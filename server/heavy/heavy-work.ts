import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import { takingTurns } from '../../src/basics/turns';
import { withPlaces } from '../http/places';
import { codeOf } from '../log';
import { Refusal } from '../refusal';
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
  // A P6 may hang or work for minutes: it holds up no save.
  const atP6 = withPlaces(8, 'The server is busy with P6 for others. Try again in a minute.');
  return async (name, ...values) => {
    const work = () => inWorker(workerFile, { name, values }) as Promise<never>;
    return name.startsWith('p6') ? atP6(work) : inTurn(work);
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
