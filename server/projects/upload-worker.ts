import { parentPort, workerData } from 'node:worker_threads';
import { Refusal } from '../http/route';
import { readUpload, type Upload } from './upload';

/** A refusal travels as plain fields: an error loses its class and its status on the way out of a thread. */
export type WorkerAnswer = { upload: Upload } | { status: number; sentence: string };

parentPort!.postMessage(answerTo(workerData));

function answerTo(body: Uint8Array): WorkerAnswer {
  try {
    return { upload: readUpload(body) };
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, sentence: error.message };
    throw error;
  }
}
