import { createContext, useContext } from 'react';
import { OnPaper } from '../../ui/use-printing';

/** Whether cards are being arranged. A click on what a card shows then selects it, and does nothing else. */
export const BeingCustomised = createContext(false);

/** Whether figures and rows lead to their activities. */
export function useLeadingOn(): boolean {
  const isOnPaper = useContext(OnPaper);
  return !useContext(BeingCustomised) && !isOnPaper;
}
