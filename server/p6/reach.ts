import { once } from 'node:events';
import { connect } from 'node:net';
import { minuteMs } from '../../src/basics/time';
import { networkFailure, noAnswer } from './failure';

/** How long P6 may be silent at each step. Until it has listed its projects, these stay below a minute together. */
export const patience = {
  reachMs: 8_000,
  signInMs: 20_000,
  answerMs: 25_000,
  /** A whole project may keep P6 EPPM busy for minutes. */
  projectMs: 9 * minuteMs,
};

/** Makes sure that something listens where P6 should be. */
export async function reach(host: string, port: number): Promise<string> {
  const socket = connect({ host, port, timeout: patience.reachMs });
  const place = `${host}:${port}`;
  socket.on('timeout', () => socket.destroy(noAnswer(place)));
  try {
    await once(socket, 'connect');
    return `${place} takes connections.`;
  } catch (error) {
    throw networkFailure(error, place);
  } finally {
    socket.destroy();
  }
}
