import { type RefObject, useLayoutEffect, useState } from 'react';
import { watchSize } from './watch-size';

export interface Size {
  width: number;
  height: number;
}

/** The inner size of an element, kept up to date while it is shown. */
export function useSize(element: RefObject<HTMLElement | null>, beforeMeasured: Size): Size {
  const [size, setSize] = useState(beforeMeasured);
  useLayoutEffect(() => {
    const observed = element.current;
    if (!observed) return;
    return watchSize(observed, () => {
      setSize(keptIfSame({ width: observed.clientWidth, height: observed.clientHeight }));
    });
  }, [element]);
  return size;
}

/** A change of state that leaves a size as it is, and the screen undrawn, when it has been measured again. */
export function keptIfSame({ width, height }: Size): (last: Size) => Size {
  return (last) => (last.width === width && last.height === height ? last : { width, height });
}
