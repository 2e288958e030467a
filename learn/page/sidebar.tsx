/*
 * Draws the navigation from the levels, their lessons and the saved progress. Each Item compares
 * its route with the saved one to mark itself as current, and opens it through go. Inside a frame
 * there is also a button that asks the surrounding page to close the course. CoursePage decides
 * whether the sidebar is open; nothing here changes that.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { classNames } from '../../src/ui/class-names';
import { lessonsOf } from '../content/lessons';
import { LEVELS } from '../content/levels';
import { bossOf } from '../content/reviews';
import { go, useSave } from '../state/course';

/** The ways to every view. */
export function Sidebar({ isOpen }: { isOpen: boolean }) {
  const { read, bosses, master } = useSave((S) => S);
  return (
    <nav className={classNames('sidebar', 'no-print', isOpen && 'open')} aria-label="Main navigation">
      <div className="brand">
        <b>VANTREL LEARN</b>
        <span>planning & controls</span>
      </div>
      {window.parent !== window && <WayBack />}
      <Group title="Course">
        <Item icon="⌂" label="Course map" route="home" />
        <Item icon="A" label="Glossary" route="glossary" />
        <Item icon="?" label="Quick recall" route="drills" />
      </Group>
      {LEVELS.map(({ n, title }) => {
        // The id of the review serves both the route and the lookup of its done state.
        const review = bossOf(n);
        return (
          <Group key={n} title={`Level ${n} · ${title}`}>
            {lessonsOf(n).map(({ id, t }, place) => (
              <Item key={id} icon={`${n}.${place + 1}`} label={t} route={`lesson:${id}`} isDone={read[id]} />
            ))}
            <Item icon="R" label={`Level ${n} review`} route={`boss:${review.id}`} isDone={bosses[review.id]?.done} />
          </Group>
        );
      })}
      <Group title="Final">
        <Item icon="∑" label="Final assessment" route="master" isDone={master.done} />
        <Item icon="▣" label="Certificate" route="cert" isLocked={!master.done} />
        <Item icon="⚙" label="Progress & settings" route="settings" />
      </Group>
    </nav>
  );
}

/**
 * Rendered only when the page has a parent window, since closeCourse posts its message there.
 */
function WayBack() {
  const button = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    // Some forty controls can lie before it. To leave at once could end an assessment by mistake. The keys reach the page as soon
    // as it has the focus.
    const onKeyDown = ({ key }: KeyboardEvent) => {
      // Escape merely moves the focus to the button; leaving takes a further key press or a click.
      if (key === 'Escape') button.current?.focus();
    };
    window.addEventListener('keydown', onKeyDown);
    // Removes the same function that was added, so no listener outlives the button.
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
  return (
    <button type="button" ref={button} className="ni back" title="Back to Vantrel" onClick={closeCourse}>
      <span className="ic">←</span> <span className="lbl">Back to Vantrel</span>
    </button>
  );
}

/** The application listens only to a page of its own origin. */
function closeCourse(): void {
  // The second argument limits delivery: if the parent has another origin, the browser drops the
  // message.
  window.parent.postMessage({ vantrelLearn: 'close' }, location.origin);
}

function Group({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section aria-label={title}>
      <h2>{title}</h2>
      {children}
    </section>
  );
}

interface ItemProps {
  icon: string;
  label: string;
  route: string;
  /**
   * Undefined is allowed because read and bosses have no entry for what is not done yet; Item then
   * takes it as false.
   */
  isDone?: boolean | undefined;
  isLocked?: boolean;
}

/**
 * A locked item is marked with aria-disabled rather than disabled, so it can still take the focus
 * and show its title. The click handler therefore has to test isLocked itself.
 */
function Item({ icon, label, route, isDone = false, isLocked = false }: ItemProps) {
  // The whole string must match: on "lesson:L4" the item for L4 is active and the one for "home"
  // is not.
  const isActive = useSave((S) => S.route === route);
  return (
    <button
      type="button"
      className={classNames('ni', isActive && 'active', isLocked && 'locked')}
      title={isLocked ? 'Locked' : label}
      aria-current={isActive && 'page'}
      aria-disabled={isLocked}
      onClick={() => !isLocked && go(route)}
    >
      <span className="ic" aria-hidden>
        {icon}
      </span>
      <span className="lbl">{label}</span>
      {isLocked && <span className="mark">🔒</span>}
      {isDone && (
        <span className="mark done">
          ✓<span className="sr"> done</span>
        </span>
      )}
    </button>
  );
}
