import type { Ink } from '../figures/kit';

/** A property of `page.css`, which has to be looked up for what is drawn on a canvas. */
export function pageProperty(name: string): string {
  return getComputedStyle(document.documentElement).getPropertyValue(`--${name}`);
}

/** The colours of the page, by their names there. */
export const C = new Proxy({} as Readonly<Record<Ink | 'amb-text' | 'lt', string>>, {
  get: (_, name) => pageProperty(String(name)),
});
