import '@fontsource-variable/ibm-plex-sans/wght.css';
import '@fontsource-variable/inter/wght.css';
import '@fontsource-variable/jetbrains-mono/wght.css';
import '@fontsource-variable/montserrat/wght.css';
import '@fontsource-variable/nunito-sans/wght.css';
import '@fontsource-variable/source-sans-3/wght.css';

export interface HouseFont {
  id: string;
  label: string;
  /** One line that says what the font is good for. */
  note: string;
  stack: string;
  /** Never figures of equal width, which widen hyphens too: columns and fields ask for them themselves. */
  features: string;
}

const fallback = 'system-ui, -apple-system, "Segoe UI", sans-serif';

/** The interface fonts, the standard one first. All are shipped, so they work offline. */
export const houseFonts: readonly HouseFont[] = [
  {
    id: 'vantrel',
    label: 'Vantrel Sans',
    note: 'Clear figures that line up in tables',
    stack: `"Inter Variable", ${fallback}`,
    features: '"cv05", "cv08", "ss03"',
  },
  {
    id: 'montserrat',
    label: 'Montserrat',
    note: 'Wide and geometric',
    stack: `"Montserrat Variable", ${fallback}`,
    features: 'normal',
  },
  {
    id: 'plex',
    label: 'IBM Plex Sans',
    note: 'Technical, with distinct letters',
    stack: `"IBM Plex Sans Variable", ${fallback}`,
    features: 'normal',
  },
  {
    id: 'source',
    label: 'Source Sans 3',
    note: 'Narrow: more text in a column',
    stack: `"Source Sans 3 Variable", ${fallback}`,
    features: 'normal',
  },
  {
    id: 'nunito',
    label: 'Nunito Sans',
    note: 'Soft and round',
    stack: `"Nunito Sans Variable", ${fallback}`,
    features: 'normal',
  },
  {
    id: 'mono',
    label: 'JetBrains Mono',
    note: 'Every character as wide as the next',
    stack: '"JetBrains Mono Variable", ui-monospace, monospace',
    features: 'normal',
  },
  { id: 'system', label: 'System font', note: 'As the rest of this computer', stack: fallback, features: 'normal' },
];

/** The font with an id; the standard one for an unknown id. */
export function houseFont(id: string): HouseFont {
  return houseFonts.find((font) => font.id === id) ?? houseFonts[0];
}
