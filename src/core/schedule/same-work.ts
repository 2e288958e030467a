import { entryOf, groupedBy } from '../../basics/grouping';

/** What a piece of work is known by. */
export interface Work {
  /** P6 gives each record one for good. */
  readonly guid?: string | undefined;
  /** The id of what was added here. The states of a project share it, and no file has it. */
  readonly ownId?: string | undefined;
  readonly name: string;
  /** The name that its file has, where it was renamed here. */
  readonly nameInFile?: string | undefined;
  /** What it is a part of, such as a WBS element. */
  readonly place?: string | undefined;
  /** Its numbers, each kind at the same place on both sides. */
  readonly numbers: readonly (string | undefined)[];
}

export interface SameWork {
  /** For each record of one list the place of the same work in the other; -1 where that lacks it. */
  places: readonly number[];
  /** How many were found by more than their number, and how many by that alone. */
  named: number;
  renamed: number;
  /** Whether a kind of number means the same work in both lists. Else it was dealt out anew. */
  holds: (kind: number) => boolean;
}

type KeyOf = (work: Work) => string | number | undefined;

/**
 * Finds the records of one list in another. Each step looks among what the steps before have left over. Two that have only a
 * number in common may be new on both sides, which the caller can rule out.
 */
export function sameWork(
  from: readonly Work[],
  to: readonly Work[],
  canBeRenamed: (one: Work, other: Work) => boolean = () => true,
): SameWork {
  const pairs = new Pairs(from, to);
  const inPlace = keyOfBoth(({ place = '' }) => place);
  pairs.takeSingles(({ guid }) => guid);
  const areKnownToP6 = pairs.size * 2 >= Math.min(from.length, to.length);
  pairs.takeSingles(({ ownId }) => ownId);
  pairs.takeSingles(({ name }) => name, { inAll: true });
  const kinds = pairs.areLeft() ? [...from[0].numbers.keys()] : [];
  // A floor that was inserted has the name of the one which is above it by now. Where numbers never pass on, they tell more.
  const lasting = kinds.find((kind) => pairs.size > 1 && countAgreeing(from, to, pairs.places, kind) === pairs.size);
  if (lasting !== undefined) pairs.takeSingles(keyOfBoth(({ numbers }) => numbers[lasting]));
  pairs.takeSingles(inPlace, { inAll: true });
  const wereRenamedHere = (one: Work, other: Work) => one.name !== other.name;
  pairs.takeSingles(({ name, nameInFile = name }) => nameInFile, { areSame: wereRenamedHere });
  const known = [...pairs.places];
  const agreeing = (kind: number) => countAgreeing(from, to, known, kind);
  const holds = (kind: number) => agreeing(kind) * 2 >= known.filter((other) => other >= 0).length;
  const telling = pairs.areLeft() ? surest(kinds.filter(holds), agreeing) : [];
  const numbersOf = telling.map((kind) => (work: Work) => work.numbers[kind]);
  for (const numberOf of numbersOf) pairs.takeSingles(keyOfBoth(numberOf));
  pairs.takeInOrder(inPlace);
  const named = pairs.size;
  // What has neither the name nor the GUID is other work, which has got a number that became free.
  const areSame = (one: Work, other: Work) => !(areKnownToP6 && one.guid && other.guid) && canBeRenamed(one, other);
  for (const numberOf of numbersOf) pairs.takeSingles(numberOf, { areSame });
  return { places: pairs.places, named, renamed: pairs.size - named, holds };
}

/** How many of the records that were found have the same number of a kind. */
function countAgreeing(from: readonly Work[], to: readonly Work[], places: readonly number[], kind: number): number {
  return places.filter((other, place) => {
    const number = other < 0 ? undefined : from[place].numbers[kind];
    return number !== undefined && number === to[other].numbers[kind];
  }).length;
}

/** The kind of number that agrees most often, as others may have passed on; all where none can tell. */
function surest(kinds: readonly number[], agreeing: (kind: number) => number): readonly number[] {
  const [best] = kinds.map((kind) => ({ kind, agreeing: agreeing(kind) })).sort((a, b) => b.agreeing - a.agreeing);
  return best?.agreeing ? [best.kind] : kinds;
}

/** A key of the name together with another text. Texts that are joined take several times as long to look up as numbers. */
function keyOfBoth(textOf: (work: Work) => string | undefined): KeyOf {
  const numbers = new Map<string, number>();
  const numberOf = (text: string) => entryOf(numbers, text, () => numbers.size);
  return (work) => {
    const text = textOf(work);
    return text === undefined ? undefined : numberOf(work.name) * 2 ** 26 + numberOf(text);
  };
}

interface SinglesOptions {
  inAll?: boolean;
  /** More that both have to have in common. */
  areSame?: (one: Work, other: Work) => boolean;
}

/** What was found so far. It goes by places in the lists: maps with the records themselves take several times as long. */
class Pairs {
  size = 0;
  readonly places: number[];
  readonly #from: readonly Work[];
  readonly #to: readonly Work[];
  readonly #taken: boolean[];

  constructor(from: readonly Work[], to: readonly Work[]) {
    this.#from = from;
    this.#to = to;
    this.places = from.map(() => -1);
    this.#taken = to.map(() => false);
  }

  areLeft(): boolean {
    return this.size < this.#from.length && this.size < this.#to.length;
  }

  /** Takes those that both sides have once under a key: among what is left, or in the whole lists. */
  takeSingles(keyOf: KeyOf, { inAll = false, areSame }: SinglesOptions = {}): void {
    if (!this.areLeft()) return;
    const byKey = new Map<string | number, number>();
    this.#to.forEach((work, other) => {
      const key = this.#taken[other] && !inAll ? undefined : keyOf(work);
      if (key === undefined) return;
      const { size } = byKey;
      byKey.set(key, other);
      if (byKey.size === size) byKey.set(key, several);
    });
    if (byKey.size === 0) return;
    const holders = this.#to.map(() => none);
    this.#from.forEach((work, place) => {
      const key = this.places[place] >= 0 && !inAll ? undefined : keyOf(work);
      const other = key === undefined ? none : (byKey.get(key) ?? none);
      if (other >= 0) holders[other] = holders[other] === none ? place : several;
    });
    holders.forEach((place, other) => {
      if (place < 0 || this.places[place] >= 0 || this.#taken[other]) return;
      if (areSame?.(this.#from[place], this.#to[other]) ?? true) this.#take(place, other);
    });
  }

  /** Takes those of which both sides have as many under a key. */
  takeInOrder(keyOf: KeyOf): void {
    if (!this.areLeft()) return;
    const others = groupedBy(
      [...this.#to.keys()].filter((other) => !this.#taken[other]),
      (other) => keyOf(this.#to[other]),
    );
    const ones = groupedBy(
      [...this.#from.keys()].filter((place) => this.places[place] < 0),
      (place) => keyOf(this.#from[place]),
    );
    for (const [key, group] of ones) {
      const namesakes = others.get(key);
      if (namesakes?.length === group.length)
        for (const [at, place] of group.entries()) this.#take(place, namesakes[at]);
    }
  }

  #take(place: number, other: number): void {
    this.places[place] = other;
    this.#taken[other] = true;
    this.size++;
  }
}

const none = -1;
const several = -2;
