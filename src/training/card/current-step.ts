import { useEffect, useEffectEvent, useLayoutEffect, useReducer, useRef, useState } from 'react';
import { configStore } from '../../state/config-store';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { type LessonMemory, type StepContext, type StepNeed, stepContext, type TrainingStep } from '../lesson';
import { findVisible, isVisible, resolveTarget } from '../targets';
import type { Box } from './placement';
import { boxInSight, scrollIntoSight } from './sight';
import { fieldInUse } from './typing';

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
    let lastNeed: StepNeed | undefined;
    let { opened } = projectStore.getState();
    let hasScrolled = false;
    const look = () => {
      const target = visibleTarget(step.target);
      if (target && !hasScrolled) {
        hasScrolled = true;
        scrollIntoSight(target);
      }
      // The card makes way for a dialog, whoever has opened it.
      const shown = findVisible('.dialog') ?? target;
      setBox((last) => keptIfSame(last, shown ? boxInSight(shown) : null));
      const context = stepContext(mem);
      const field = fieldInUse();
      const need = missingNeed(step, context);
      if (need) {
        // It may be what is being opened, or what the next letter brings back.
        if (field || context.s.busy) return;
        // What has just been opened may take a moment to be drawn.
        if (need === lastNeed) setMissing(need);
        lastNeed = need;
        return;
      }
      setMissing(undefined);
      // What a search finds counts at once, as it changes nothing.
      if (field && !field.matches('[type="search"]')) {
        // Whoever types at once does the task, and has not found it done.
        lastNeed = undefined;
        return;
      }
      if (lastNeed) enter();
      else if (opened !== context.s.opened) step.enter?.(context);
      else if (step.done?.(context)) setSeen(place);
      opened = context.s.opened;
      lastNeed = undefined;
    };
    const timer = setInterval(look, pollMs);
    return () => clearInterval(timer);
  }, [step, place, mem]);
  return {
    box,
    // Until the first looks, it is that of the step before.
    missing: step.needs?.find((need) => need.missing === missing?.missing),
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
