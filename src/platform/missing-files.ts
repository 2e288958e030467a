/** Said wherever a file of the application itself cannot be had. */
export const missingFileNote =
  'The connection was interrupted, or a newer version has been installed; try again, or reload the page.';

/**
 * Gives every failure of a dynamic import that sentence as its message. The build wraps them all, so that each one is
 * announced before whoever asked for the module hears of it. The browser's own words stay in the stack.
 */
export function explainMissingFiles(): void {
  window.addEventListener('vite:preloadError', ({ payload }) => {
    payload.message = missingFileNote;
  });
}
