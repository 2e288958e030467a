/**
 * A function that works out its result once for each value it is given. Values never change in place, so the
 * value itself is the key, and what was remembered goes when the value goes.
 */
export function remembered<Value extends object, Result>(compute: (value: Value) => Result): (value: Value) => Result {
  const results = new WeakMap<Value, Result>();
  return (value) => {
    let result = results.get(value);
    if (result === undefined) {
      result = compute(value);
      results.set(value, result);
    }
    return result;
  };
}

/** The same for a function of several values. */
export function rememberedTogether<Values extends object[], Result>(
  compute: (...values: Values) => Result,
): (...values: Values) => Result {
  interface Step {
    next: (value: object) => Step;
    found?: { result: Result };
  }
  const step = (): Step => ({ next: remembered(step) });
  const start = step();
  return (...values) => {
    let last = start;
    for (const value of values) last = last.next(value);
    last.found ??= { result: compute(...values) };
    return last.found.result;
  };
}

/** A function that works out its result anew only when one of its arguments is another than at the last call. */
export function rememberedLast<Inputs extends unknown[], Result>(
  compute: (...inputs: Inputs) => Result,
): (...inputs: Inputs) => Result {
  let last: { inputs: Inputs; result: Result } | undefined;
  return (...inputs) => {
    if (!last?.inputs.every((input, place) => input === inputs[place])) last = { inputs, result: compute(...inputs) };
    return last.result;
  };
}

/** A function that gives the value it gave last for as long as it is given values like it. */
export function keptWhile<Value>(areAlike: (kept: Value, next: Value) => boolean): (value: Value) => Value {
  let kept: Value | undefined;
  return rememberedLast((value: Value) => {
    if (kept === undefined || !areAlike(kept, value)) kept = value;
    return kept;
  });
}
