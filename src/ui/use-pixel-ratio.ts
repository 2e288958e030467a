import { useEffect, useState } from 'react';

/** How many pixels of the screen make one of the page. It changes with the screen and with the browser's zoom. */
export function usePixelRatio(): number {
  const [ratio, setRatio] = useState(devicePixelRatio);
  useEffect(() => {
    const isSame = matchMedia(`(resolution: ${ratio}dppx)`);
    const update = () => setRatio(devicePixelRatio);
    isSame.addEventListener('change', update);
    return () => isSame.removeEventListener('change', update);
  }, [ratio]);
  return ratio;
}
