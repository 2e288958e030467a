import { useEffect, useEffectEvent } from 'react';

/** What takes the text of each field that is only taken once it is done. */
const fields = new Set<() => boolean>();

/** Takes all that is being typed. False when a text is refused: it stays in its field, and the planner has been told why. */
export function takeTypedTexts(): boolean {
  return [...fields].map((take) => take()).every((isTaken) => isTaken);
}

/** Has a field taken with all others, for as long as it is drawn. `take` tells whether nothing is left to be taken. */
export function useTypedText(take: () => boolean): void {
  const takeNow = useEffectEvent(take);
  useEffect(() => {
    const field = () => takeNow();
    fields.add(field);
    return () => void fields.delete(field);
  }, []);
}

/** Whether the focus is in a field that is taken with every key, but holds a text that cannot be: half a date, or a used ID. */
export function isInRefusedText(): boolean {
  const field = globalThis.document?.activeElement as HTMLInputElement | null | undefined;
  return field?.matches('input:is([aria-invalid="true"], [data-refusal])') || field?.validity?.badInput || false;
}
