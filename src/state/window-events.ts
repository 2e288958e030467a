import { useEffect, useEffectEvent } from 'react';

export type GanttCommand = 'zoom-in' | 'zoom-out' | 'fit' | 'scroll-to-selected' | 'find';

/** What parts of a window tell each other without knowing who listens, with the detail of each. */
interface WindowEvents {
  'vantrel:gantt': GanttCommand;
  /** Whether the layout is being printed. */
  'vantrel:print': boolean;
  /** The topic. */
  'vantrel:help': string | undefined;
  /** Shared settings are to be read again. The key of the one that has changed, unless it is that of the portfolios. */
  'vantrel:portfolios': string | undefined;
}

export function sendWindowEvent<Name extends keyof WindowEvents>(name: Name, detail: WindowEvents[Name]): void {
  window.dispatchEvent(new CustomEvent(name, { detail }));
}

/** Tells whichever Gantt chart is shown. */
export function sendGanttCommand(command: GanttCommand): void {
  sendWindowEvent('vantrel:gantt', command);
}

/** Answers an event for as long as a screen is shown. */
export function useWindowEvent<Name extends keyof WindowEvents>(
  name: Name,
  answer: (detail: WindowEvents[Name]) => void,
): void {
  const listener = useEffectEvent((event: Event) => answer((event as CustomEvent).detail));
  useEffect(() => {
    window.addEventListener(name, listener);
    return () => window.removeEventListener(name, listener);
  }, [name]);
}
