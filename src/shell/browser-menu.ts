import { takesText } from '../ui/keys';

/**
 * Keeps the browser's own menu for what it has commands for: fields, links and marked text. Anywhere else, what has no
 * menu of its own opens none.
 */
export function limitBrowserMenu(): void {
  window.addEventListener('contextmenu', (event) => {
    const isUseful = takesText(event.target) || isOnLink(event) || isOnMarkedText(event);
    if (!isUseful) event.preventDefault();
  });
}

function isOnLink({ target }: MouseEvent): boolean {
  return target instanceof Element && target.closest('a[href]') !== null;
}

function isOnMarkedText({ clientX, clientY }: MouseEvent): boolean {
  const marked = getSelection();
  if (!marked || marked.isCollapsed) return false;
  return [...marked.getRangeAt(0).getClientRects()].some(
    ({ left, right, top, bottom }) => clientX >= left && clientX <= right && clientY >= top && clientY <= bottom,
  );
}
