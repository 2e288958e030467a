import { useEffect } from 'react';
import { linkByKeys } from '../../commands/element-links/link-elements';
import { answerKey } from '../../commands/keys';

/** Links the selection by its keys, for as long as the 4D layout is shown. */
export function useLinkKeys(): void {
  useEffect(() => {
    const listen = (event: KeyboardEvent) => {
      // A list has the focus while something is chosen in it, as a text field while something is typed.
      if (!(event.target instanceof HTMLSelectElement)) answerKey(event, [linkByKeys]);
    };
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, []);
}
