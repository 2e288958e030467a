/**
 * On Alt with ←, →, Home or End, scrolls the view through time; tells whether that was the key. In a view without a timescale
 * nothing moves, but the browser must not go back to another page either.
 */
export function answerTimeKey({ key, altKey, shiftKey, ctrlKey, metaKey }: KeyboardEvent): boolean {
  if (!altKey || shiftKey || ctrlKey || metaKey) return false;
  const ways = new Map([
    ['ArrowLeft', -1 / 8],
    ['ArrowRight', 1 / 8],
    ['Home', -Infinity],
    ['End', Infinity],
  ]);
  const way = ways.get(key);
  if (way === undefined) return false;
  const chart = document.querySelector('.msp-chart, .msp-usage, .msp-team');
  if (chart) chart.scrollLeft = way === Infinity ? chart.scrollWidth : chart.scrollLeft + way * chart.clientWidth;
  return true;
}
