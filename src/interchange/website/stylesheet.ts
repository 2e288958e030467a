/*
 * Puts the colours of the chosen theme, as CSS variables, in front of the rules that all themes
 * share.
 */
import rules from './pages.css?raw';
import type { WebSiteTheme } from './topics';

/**
 * `satisfies` makes a theme without colours an error when compiling.
 */
const colours = {
  classic: { head: '#dfe6ee', band: '#ffff99', top: '#3a5f8a' },
  light: { head: '#f2f5f8', band: '#eef3fb', top: '#1f2b38' },
} satisfies Record<WebSiteTheme, unknown>;

/** The look of every page of a site. */
export function webSiteStylesheet(theme: WebSiteTheme): string {
  const { head, band, top } = colours[theme];
  return `:root {
  --ink: #1d2733;
  --muted: #5b6673;
  --line: #c9d1da;
  --head: ${head};
  --band: ${band};
  --accent: #1f5fa8;
  --crit: #c4321f;
  --top: ${top};
}

${rules}`;
}
