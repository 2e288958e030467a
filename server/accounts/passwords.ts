import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { takingTurns } from '../../src/basics/turns';
import { withPlaces } from '../http/places';
import { Refusal } from '../refusal';

const leastLength = 8;

/** 32 MB and about a fifth of a second. A hash names its cost, so this can be raised later. */
const cost = [2 ** 15, 8, 3];

const signingIn = withPlaces(22, 'Too many people are signing in at this moment. Try again in a minute.');
// Files and compression share Node's four threads with passwords; a flood of sign-ins must leave them some.
const twoAtOnce = takingTurns(2);

/**
 * Does what takes a password of somebody who is not signed in. Refused before it begins, it leaves no trace: those who
 * send invented passwords by the thousand do not fill the log. The others wait for seconds at most, and not in the
 * database, where the whole team would wait behind them.
 */
export function takingPassword<Result>(work: () => Promise<Result>): Promise<Result> {
  return signingIn(() => twoAtOnce(work));
}

/** The hash of a password that somebody has chosen. Refuses a short one. */
export async function hashNewPassword(password: string): Promise<string> {
  if ([...password].length >= leastLength) return hashPassword(password);
  throw new Refusal(400, `The password cannot be shorter than ${leastLength} characters.`);
}

/** A salted slow hash of a password. */
export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16).toString('hex');
  return ['scrypt', ...cost, salt, (await derive(password, salt, cost)).toString('hex')].join(':');
}

/** Whether a hash is of this password. Without one it takes as long, so that the time betrays no account. */
export async function passwordMatches(password: string, hash: string | undefined): Promise<boolean> {
  if (hash === undefined) return hashPassword(password).then(() => false);
  const [, N, r, p, salt, key] = hash.split(':');
  return timingSafeEqual(await derive(password, salt, [N, r, p].map(Number)), Buffer.from(key, 'hex'));
}

function derive(password: string, salt: string, [N, r, p]: number[]): Promise<Buffer> {
  // Keyboards differ in how they compose an accented letter.
  const typed = password.normalize('NFKC');
  return new Promise((resolve, reject) =>
    scrypt(typed, salt, 32, { N, r, p, maxmem: 256 * N * r }, (error, key) => (error ? reject(error) : resolve(key))),
  );
}
