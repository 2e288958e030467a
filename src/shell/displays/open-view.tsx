/*
 * Lets the user choose a view and a place, and opens the view in a window there. Until a detection
 * has found monitors, a button to detect them stands where the list of places will be. The chosen
 * place is an index into the monitors found, and it is turned into a position and size just before
 * the window opens. Opening and detecting both run through the action handed in, which carries
 * their message or error.
 */
import { useState } from 'react';
import { listScreens, type Monitor } from '../../platform/screens';
import { type DisplayViewId, displayViewLabel } from '../../state/display-views';
import type { DisplayPlacement } from '../../state/displays-store';
import { type Choice, Select } from '../../ui/controls/choices';
import { Field } from '../../ui/controls/fields';
import { ToolButton } from '../../ui/controls/tool-button';
import { takeFreeFocus } from '../../ui/focus';
import type { Action } from '../../ui/use-action';
import { openDisplayWindow } from './open-display-window';
import { ViewChoice } from './view-choice';

const noMonitors =
  'This browser does not report monitors. Open the window, then drag it to the monitor you want; Save setup remembers where it is.';

/** The place next to this window, among the monitors. */
const besideThis = -1;

/** Opens one view, on a monitor of choice once they are known. */
export function OpenView({ action }: { action: Action }) {
  const [view, setView] = useState<DisplayViewId>('gantt');
  const [monitors, setMonitors] = useState<readonly Monitor[] | null>(null);
  const [place, setPlace] = useState(besideThis);
  const label = displayViewLabel(view);

  const open = () =>
    action.run(async () => {
      // The place -1 matches no array element, so "Next to this window" gives undefined here, as
      // does a list not yet detected. Both fall back to areaBesideThis.
      const monitor = monitors?.[place];
      // Nothing is awaited before this call: browsers tie pop-ups to a recent click, and a wait
      // could use that up.
      const isOpen = openDisplayWindow({ view, ...(monitor ? areaOf(monitor) : areaBesideThis()) });
      if (!isOpen) throw new Error('The browser blocked the new window. Allow pop-ups for Vantrel and try again.');
      return `Opened ${label}.`;
    });
  const detect = () =>
    action.run(async () => {
      const found = await listScreens();
      // No list and an empty list both return the explanation and leave the button in place. On
      // success the setter returns undefined, so there is no text to show.
      return found?.length ? setMonitors(found) : noMonitors;
    });

  return (
    <>
      <ViewChoice view={view} onChange={setView} onOpen={open} />
      <div className="inline">
        {monitors ? (
          <div ref={takeFocusOfDetection}>
            <Field label="Monitor" className="inline">
              <Select value={place} options={monitorChoices(monitors)} onChange={setPlace} />
            </Field>
          </div>
        ) : (
          <ToolButton label="Detect monitors" onClick={detect} />
        )}
        <ToolButton label={`Open ${label}`} primary onClick={open} />
      </div>
    </>
  );
}

/** The monitors come into the place of the button that asked for them. */
function takeFocusOfDetection(field: HTMLElement | null): void {
  // React calls a ref with null when the element goes away; that null is passed on in place of a
  // select.
  takeFreeFocus(field?.querySelector('select') ?? null);
}

type Area = Omit<DisplayPlacement, 'view'>;

function areaOf({ label, availLeft, availTop, availWidth, availHeight }: Monitor): Area {
  // The avail values leave out taskbars and docks, and their origin is shared by the monitors, so
  // x tells which one is meant.
  return { x: availLeft, y: availTop, w: availWidth, h: availHeight, screen: label };
}

function areaBesideThis(): Area {
  // Offset by 60 pixels so that this window stays partly visible. A screen with 1280×800 available
  // gives 1200×720, one with 1920×1040 gives 1400×900.
  return {
    x: window.screenX + 60,
    y: window.screenY + 60,
    w: Math.min(1400, screen.availWidth - 80),
    h: Math.min(900, screen.availHeight - 80),
  };
}

function monitorChoices(monitors: readonly Monitor[]): Choice<number>[] {
  const names = monitors.map(({ label, availWidth, availHeight, isPrimary }, place): Choice<number> => {
    const size = `${availWidth}×${availHeight}`;
    // The index is the value of the choice. An unnamed second monitor reads "Screen 2
    // (1920×1080)".
    return [place, `${label || `Screen ${place + 1}`} (${size})${isPrimary ? ' – primary' : ''}`];
  });
  return [[besideThis, 'Next to this window'], ...names];
}
