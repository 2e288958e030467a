/** What is offered as the main colour of a page and as the accent of a card. */
export const accentColors: readonly string[] = [
  '#0b4f8a',
  '#0b2a8a',
  '#2a78d6',
  '#1baf7a',
  '#008300',
  '#eb6834',
  '#d03b3b',
  '#6250d6',
  '#1b2330',
  '#5b6470',
];

/** What is offered as the background of a page or a card, besides the default. */
export const backgroundColors: readonly string[] = [
  '#ffffff',
  '#f6f8fb',
  '#eef4fb',
  '#fff8e8',
  '#eefaf4',
  '#1b2330',
  '#0b2a8a',
];

/** Whether white can be read better on a colour than black. Only six hexadecimal digits count as one. */
export function isDarkColor(color: string): boolean {
  const digits = /^#?([0-9a-f]{6})$/i.exec(color)?.[1];
  if (!digits) return false;
  const [red, green, blue] = [0, 2, 4].map((place) => Number.parseInt(digits.slice(place, place + 2), 16));
  return 0.299 * red + 0.587 * green + 0.114 * blue < 140;
}
