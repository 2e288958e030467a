import type { ReactNode } from 'react';

export interface WidgetContext {
  /** Takes the figures after each recalculation, and after the first. */
  report: (state: object) => void;
}

/** A calculator as lessons embed it. */
export interface WidgetSpec {
  t: string;
  /** What it is about, in a few words. */
  tag: string;
  chal: {
    text: string;
    /** Whether the reported figures solve the exercise. Written as a method, it may ask for those of its calculator. */
    test(state: object): boolean;
  };
  mount: (context: WidgetContext) => ReactNode;
}
