/** The bounds of a figure's tones. Higher is better unless `good` lies below `bad`. */
export interface ToneLimits {
  good?: number | undefined;
  bad?: number | undefined;
}

export type FigureTone = 'good' | 'warning' | 'critical';

/** How good a figure is; null where there is none to judge or a limit is missing. */
export function toneByLimits(value: number | null, { good, bad }: ToneLimits): FigureTone | null {
  if (value === null || good === undefined || bad === undefined) return null;
  // Turned around, a figure of which less is better is one of which more is better.
  const sign = good >= bad ? 1 : -1;
  if (sign * value >= sign * good) return 'good';
  return sign * value < sign * bad ? 'critical' : 'warning';
}
