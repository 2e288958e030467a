import { useEffect, useEffectEvent, useLayoutEffect, useReducer, useRef, useState } from 'react';
import { configStore } from '../../state/config-store';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { type LessonMemory, type StepContext, type StepNeed, stepContext, type TrainingStep } from '../lesson';
import { isVisible, resolveTarget } from '../targets';
import { areHandsBusy } from './hands';
import type { Box } from './placement';
import { boxInSight, scrollIntoSight } from './sight';

const pollMs = 250;

/** Enters each step, and watches its target, its task and what it needs for as long as it is the current one. */
export function useCurrentStep(step: TrainingStep, place: number, mem: LessonMemory) {
  const entered = useRef(-1);
  // The steps whose tasks were last found done: by now, and when they were entered.
  const [seen, setSeen] = useState(-1);
  const [seenOnEntry, setSeenOnEntry] = useState(-1);
  const [box, setBox] = useState<Box | null>(null);
  const [missing, setMissing] = useState<StepNeed>();
  const enter = useEffectEvent(() => {
    step.enter?.(stepContext(mem));
    const context = stepContext(mem);
    if (missingNeed(step, context) || !step.done?.(context)) return;
    setSeen(place);
    setSeenOnEntry(place);
  });
  // Before it is painted: what had been done already must not look as if it waited.
  useLayoutEffect(() => {
    // In development every effect is run twice.
    if (entered.current === place) return;
    entered.current = place;
    enter();
  }, [place]);
  useEffect(() => {
    let lastMissing: StepNeed | undefined;
    let hasScrolled = false;
    const look = () => {
      const target = visibleTarget(step.target);
      if (target && !hasScrolled) {
        hasScrolled = true;
        scrollIntoSight(target);
      }
      setBox((last) => keptIfSame(last, target ? boxInSight(target) : null));
      if (areHandsBusy()) return;
      const context = stepContext(mem);
      const need = missingNeed(step, context);
      // It may be what is being opened.
      if (need && context.s.busy) return;
      if (!need && lastMissing) enter();
      // Where there is no filter, for instance, nobody has taken it off.
      else if (!need && step.done?.(context)) setSeen(place);
      // What has just been opened may take a moment to be drawn.
      if (need === lastMissing) setMissing(need);
      lastMissing = need;
    };
    const timer = setInterval(look, pollMs);
    return () => clearInterval(timer);
  }, [step, place, mem]);
  // Until the first looks, it is that of the step before.
  const need = missing && step.needs?.includes(missing) ? missing : undefined;
  return {
    // What is ringed may lie under another screen.
    box: need ? null : box,
    missing: need,
    isSeen: seen === place,
    isSeenOnEntry: seenOnEntry === place,
  };
}

/** The first thing that a step needs and that is not there. */
function missingNeed({ needs }: TrainingStep, context: StepContext): StepNeed | undefined {
  return needs?.find(({ isMet }) => !isMet(context));
}

function visibleTarget(target: TrainingStep['target']): Element | Range | undefined {
  const found = resolveTarget(target);
  return found && isVisible(found) ? found : undefined;
}

function keptIfSame(last: Box | null, next: Box | null): Box | null {
  const isSame =
    last && next && (['left', 'top', 'width', 'height'] as const).every((measure) => last[measure] === next[measure]);
  return isSame ? last : next;
}

/** Draws the card again whenever something has changed of which its texts may speak. */
export function useRedrawing(): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const endings = [
      // No text tells the playback date, which changes with every frame.
      projectStore.subscribe((state, previous) => hasOtherNews(state, previous) && redraw()),
      configStore.subscribe(redraw),
    ];
    window.addEventListener('resize', redraw);
    return () => {
      for (const end of endings) end();
      window.removeEventListener('resize', redraw);
    };
  }, []);
}

function hasOtherNews(state: ProjectStoreState, previous: ProjectStoreState): boolean {
  return (Object.keys(state) as (keyof ProjectStoreState)[]).some(
    (field) => field !== 'time' && state[field] !== previous[field],
  );
}
