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
