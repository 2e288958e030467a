import { parentPort, workerData } from 'node:worker_threads';
import { Refusal } from '../refusal';
import { type Works, works } from './works';

/** A refusal travels as plain fields: an error loses its class and its status on the way out of a thread. */
export type WorkerAnswer = { result: unknown } | { status: number; sentence: string };

export type WorkerTask = { name: keyof Works; values: unknown[] };

parentPort!.postMessage(await answerTo(workerData));

async function answerTo({ name, values }: WorkerTask): Promise<WorkerAnswer> {
  try {
    return { result: await (works[name] as (...values: unknown[]) => unknown)(...values) };
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, sentence: error.message };
    throw error;
  }
}
