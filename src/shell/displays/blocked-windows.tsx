/*
 * Shows how many display windows wait in the queue, and opens the first of them at a click. The
 * queue moves on only if openDisplayWindow returns something truthy; otherwise the same window
 * stays first and can be tried again. Dismissing empties the queue, which also takes the message
 * away.
 */
import { counted } from '../../basics/texts';
import { displayViewLabel } from '../../state/display-views';
import { displaysStore } from '../../state/displays-store';
import { ToolButton } from '../../ui/controls/tool-button';
import { openDisplayWindow } from './open-display-window';

/** Offers the windows that the browser has blocked, one at each click. */
export function BlockedWindows({ className }: { className: string }) {
  const queue = displaysStore.useValue((state) => state.queue);
  const { setQueue } = displaysStore.getState();
  if (queue.length === 0) return null;
  // There is a first one, as an empty queue has returned above.
  const [first, ...rest] = queue;
  return (
    <div className={className} role="status">
      <span title="Browsers open one window at each click. Where pop-ups are allowed for this page, all open at once.">
        {counted(queue.length, 'display window')} blocked by the browser.
      </span>
      <ToolButton
        label={`Open ${displayViewLabel(first.view)}`}
        primary
        onClick={() => openDisplayWindow(first) && setQueue(rest)}
      />
      <ToolButton label="Dismiss" onClick={() => setQueue([])} />
    </div>
  );
}
