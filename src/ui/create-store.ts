import { useSyncExternalStore } from 'react';

type Listener<State> = (state: State, previous: State) => void;
type Change<State> = Partial<State> | ((state: State) => Partial<State>);

interface Store<State> {
  /** Reads a part of the state in a screen, which is drawn again when that part is another value. */
  useValue: <Selected>(select: (state: State) => Selected) => Selected;
  getState: () => State;
  getInitialState: () => State;
  /** Replaces fields of the state. */
  setState: (change: Change<State>) => void;
  /** Calls the listener after every change; the result removes it. */
  subscribe: (listener: Listener<State>) => () => void;
}

/** A live state object with its actions. The object is replaced by every change, never changed in place. */
export function createStore<State extends object>(
  initialise: (set: Store<State>['setState'], get: Store<State>['getState']) => State,
): Store<State> {
  const listeners = new Set<Listener<State>>();
  const getState = () => state;
  const setState = (change: Change<State>) => {
    const previous = state;
    const patch = typeof change === 'function' ? change(previous) : change;
    if (Object.keys(patch).length === 0) return;
    state = { ...previous, ...patch };
    for (const listener of [...listeners]) listener(state, previous);
  };
  const subscribe = (listener: Listener<State>) => {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  };
  const initial = initialise(setState, getState);
  let state = initial;
  return {
    useValue: (select) => useSyncExternalStore(subscribe, () => select(state)),
    getState,
    getInitialState: () => initial,
    setState,
    subscribe,
  };
}

/** Listens to several stores as to one, for what is derived from all of them. */
export function subscribeToAll(...stores: { subscribe: (listener: () => void) => () => void }[]) {
  return (listener: () => void) => {
    const removals = stores.map(({ subscribe }) => subscribe(listener));
    return () => {
      for (const remove of removals) remove();
    };
  };
}
