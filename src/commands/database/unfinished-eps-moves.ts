import { aText, listOf, recordOf } from '../../basics/shapes';
import { anEpsPath, type EpsPath, epsPathKey, epsPathStartsWith, movedEpsPath } from '../../core/company/eps-path';
import { readStored, writeStored } from '../../platform/local-storage';

/*
 * A move that stops halfway leaves two nodes that were one. Only these may become one again; any other node with the
 * same ID is somebody else's. So a move is known from its beginning to its end, also when the page is closed meanwhile.
 */

interface EpsMove {
  /** The place that keeps the projects. */
  place: string;
  from: EpsPath;
  to: EpsPath;
}

const storageKey = 'vantrel.epsmoves.v1';
const theMoves = listOf(recordOf<EpsMove>({ place: aText, from: anEpsPath, to: anEpsPath }, ['place', 'from', 'to']));

let moves: readonly EpsMove[] | undefined;

function known(): readonly EpsMove[] {
  moves ??= theMoves(readStored(storageKey, [])) ?? [];
  return moves;
}

function keep(next: readonly EpsMove[]): void {
  moves = next;
  writeStored(storageKey, next);
}

/** Whether what stands at the two paths are the halves of one node, whichever way it is moved now. */
export function isUnfinished({ place, from, to }: EpsMove): boolean {
  const keys = [from, to].map(epsPathKey);
  return known().some(
    (move) => move.place === place && keys.includes(epsPathKey(move.from)) && keys.includes(epsPathKey(move.to)),
  );
}

export function beginMove(move: EpsMove): void {
  if (!isUnfinished(move)) keep([...known(), move]);
}

/** A finished move takes the halves of other nodes with it, and leaves no halves of its own. */
export function endMove({ place, from, to }: EpsMove): void {
  const moved = (path: EpsPath) => (epsPathStartsWith(path, from) ? movedEpsPath(path, from, to) : path);
  keep(
    known()
      .map((move) => (move.place === place ? { place, from: moved(move.from), to: moved(move.to) } : move))
      .filter((move) => epsPathKey(move.from) !== epsPathKey(move.to)),
  );
}
