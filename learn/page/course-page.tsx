import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { printPage } from '../../src/platform/print';
import { courseStore } from '../state/course';
import { viewOf } from './routes';
import { Sidebar } from './sidebar';
import { TopBar } from './top-bar';

/** The whole page: navigation, progress and the view of the route. */
export function CoursePage() {
  const opened = courseStore.useValue((course) => course.opened);
  const { text, count } = courseStore.useValue(({ said }) => said);
  // On narrow windows the navigation lies over the view that it was opened from, and goes with it.
  const [menuOver, setMenuOver] = useState(0);
  const isMenuOpen = menuOver === opened;
  useEffect(() => {
    window.addEventListener('keydown', printWhole);
    return () => window.removeEventListener('keydown', printWhole);
  }, []);
  return (
    <>
      <div className="app">
        <Sidebar isOpen={isMenuOpen} />
        <div className="main">
          <TopBar isMenuOpen={isMenuOpen} onMenu={() => setMenuOver(isMenuOpen ? 0 : opened)} />
          <View key={opened} />
        </div>
      </div>
      <div className="sr" aria-live="polite">
        {/* The same words are said again only when they are new to the page. */}
        <span key={count}>{text}</span>
      </div>
    </>
  );
}

/** The learning centre has the course in a frame. By itself, the browser prints what lies around that, and one page of it. */
function printWhole(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey, altKey, shiftKey } = event;
  if (key.toLowerCase() !== 'p' || !(ctrlKey || metaKey) || altKey || shiftKey) return;
  event.preventDefault();
  if (!event.repeat) void printPage();
}

/** Built anew each time that a route is opened. */
function View() {
  const [route] = useState(() => courseStore.getState().S.route);
  const view = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    window.scrollTo(0, 0);
    view.current?.focus({ preventScroll: true });
  }, []);
  return (
    <main className="view" ref={view} tabIndex={-1}>
      {viewOf(route)}
    </main>
  );
}
