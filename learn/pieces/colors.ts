type Color = 'navy' | 'ink' | 'teal' | 'grn' | 'amb' | 'amb-text' | 'red' | 'vio' | 'rule' | 'lt' | 'mute';

/** A property of `page.css`. What is drawn on a canvas has to look it up. */
export function pageProperty(name: string): string {
  return getComputedStyle(document.documentElement).getPropertyValue(`--${name}`);
}

/** The colours of the page, by their names there. */
export const C = new Proxy({} as Readonly<Record<Color, string>>, { get: (_, name) => pageProperty(String(name)) });
