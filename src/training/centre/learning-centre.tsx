/*
 * Draws the learning centre as a dialog over the app, and switches it between the tours, an
 * embedded course and the glossary. One state, `view`, picks what is drawn; the navigation sets
 * it, and so does the message with which the course asks to be left. Progress is held in the
 * training store, where the header and the navigation read it. From mount to unmount the
 * neighbours of its overlay are inert, and the order of the effects decides when they wake.
 */
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { isRecord } from '../../basics/shapes';
import { useTraining } from '../../state/training-store';
import { classNames } from '../../ui/class-names';
import { takeFreeFocus } from '../../ui/focus';
import { useLayer } from '../../ui/layers';
import { trainingCourseGroups } from '../lesson';
import { trainingLessons } from '../tours/catalogue';
import { trainingGlossary } from './glossary';
import { GlossaryView } from './glossary-view';
import './learning-centre.css';
import { countDone, groupId, lessonsOf, ToursView } from './tours-view';

type View = 'tours' | 'course' | 'glossary';

/** Fills the window with all there is to learn: the tours, the course and the glossary. */
export function LearningCentre() {
  const [view, setView] = useState<View>('tours');
  // Kept here and not in the glossary, which is unmounted when another view comes. The search is
  // therefore still there on return, until the centre itself closes.
  const [search, setSearch] = useState('');
  const [isDrawerOpen, setDrawerOpen] = useState(false);
  const centre = useRef<HTMLDivElement>(null);
  // What lies under it has to be awake again before it gets the focus back.
  useLayoutEffect(() => {
    // A layout cleanup runs while the element is still in the document, which setRestingUnder
    // needs to find the overlay; a passive effect could come too late.
    const part = centre.current!;
    return () => setRestingUnder(part, false);
  }, []);
  useLayer(centre);
  // React runs both the setups and the cleanups of a component in the order of their declaration.
  // Joined with the cleanup above, this setup would run before any layout effect of useLayer
  // instead of after it.
  useLayoutEffect(() => setRestingUnder(centre.current!, true), []);
  useCloseMessage(() => setView('tours'));
  // The view that goes may have had the focus.
  // biome-ignore lint/correctness/useExhaustiveDependencies: after every change of the view
  useEffect(() => takeFreeFocus(centre.current), [view]);
  const show = (next: View) => {
    setView(next);
    setDrawerOpen(false);
  };
  const showGroup = (place: number) => {
    show('tours');
    // From the glossary, the group is not in the document until React has drawn the tours, hence
    // the wait. Should it still be missing after 30 ms, nothing scrolls.
    setTimeout(() => document.getElementById(groupId(place))?.scrollIntoView(), 30);
  };
  return (
    <div ref={centre} className="learning-centre" role="dialog" aria-modal aria-label="Vantrel Learn" tabIndex={-1}>
      {view === 'course' ? (
        // It has its own navigation and progress, and in them the way back.
        <iframe title="Planning and Controls course" src="./learn/index.html" />
      ) : (
        <>
          <Navigation view={view} isOpen={isDrawerOpen} onShow={show} onShowGroup={showGroup} />
          <div className="learn-main">
            <Header isDrawerOpen={isDrawerOpen} onToggleDrawer={() => setDrawerOpen(!isDrawerOpen)} />
            <main key={view}>
              {view === 'tours' ? (
                <ToursView onShowCourse={() => show('course')} />
              ) : (
                <GlossaryView search={search} onSearch={setSearch} />
              )}
            </main>
          </div>
        </>
      )}
    </div>
  );
}

const close = () => useTraining.getState().openCatalog(false);

/** Keeps the focus from what lies under the centre. The lesson card lies over it. */
function setRestingUnder(centre: HTMLElement, isResting: boolean): void {
  const overlay = centre.closest('.training-overlay')!;
  // With the children app, overlay and toolbar, resting makes the first and the third inert and
  // spares the overlay, which holds the centre. Waking sets all three to false, whoever had made
  // them inert.
  for (const part of overlay.parentElement!.children) (part as HTMLElement).inert = isResting && part !== overlay;
}

/** Calls back when the course asks to be left. */
function useCloseMessage(onClose: () => void): void {
  // The listener is added once, yet onClose is a new function at each render. The effect event
  // calls the latest one without being a dependency.
  const onMessage = useEffectEvent(({ origin, data }: MessageEvent) => {
    // A message counts only from the app's own origin and as a record with this exact value;
    // others pass without effect.
    if (origin === location.origin && isRecord(data) && data.vantrelLearn === 'close') onClose();
  });
  useEffect(() => {
    window.addEventListener('message', onMessage);
    return () => window.removeEventListener('message', onMessage);
  }, []);
}

function Header({ isDrawerOpen, onToggleDrawer }: { isDrawerOpen: boolean; onToggleDrawer: () => void }) {
  const done = useTraining.useValue((state) => countDone(trainingLessons, state.done));
  // With 5 of 12 lessons done this is 41.67, so 42. The catalogue must not be empty, as 0 / 0
  // gives NaN.
  const percent = Math.round((done / trainingLessons.length) * 100);
  return (
    <header>
      <button
        type="button"
        className="learn-menu"
        aria-label="Menu"
        aria-expanded={isDrawerOpen}
        onClick={onToggleDrawer}
      >
        ☰
      </button>
      <div className="learn-chip">
        <span>App tours</span>
        <b>
          {done} / {trainingLessons.length}
        </b>
      </div>
      <div className="learn-progress painted">
        <span>tours completed</span>
        <b>{percent}%</b>
        <div>
          <div style={{ width: `${Math.max(2, percent)}%` }} />
        </div>
      </div>
      <span className="spacer" />
      <button type="button" className="learn-button quiet" title="Close (Esc)" onClick={close}>
        Close
      </button>
    </header>
  );
}

interface NavigationProps {
  view: View;
  isOpen: boolean;
  onShow: (view: View) => void;
  onShowGroup: (place: number) => void;
}

function Navigation({ view, isOpen, onShow, onShowGroup }: NavigationProps) {
  const done = useTraining.useValue((state) => state.done);
  return (
    <nav className={classNames(isOpen && 'open')} aria-label="Learn navigation">
      <p className="learn-brand">
        <b>VANTREL LEARN</b>
        <span>learning centre</span>
      </p>
      <h2>Using Vantrel</h2>
      {trainingCourseGroups.map((group, place) => {
        const lessons = lessonsOf(group);
        const count = countDone(lessons, done);
        // At 2 of 3 the counter reads 2/3, at 3 of 3 it is a tick. A group without lessons would
        // count as done, since 0 equals 0.
        const isDone = count === lessons.length;
        return (
          <NavigationButton key={group} mark={place + 1} onClick={() => onShowGroup(place)}>
            {group}
            <span className={classNames('learn-counter', isDone && 'done')}>
              {isDone ? '✓' : `${count}/${lessons.length}`}
            </span>
          </NavigationButton>
        );
      })}
      <h2>Planning &amp; Controls</h2>
      <NavigationButton mark="P" onClick={() => onShow('course')}>
        Course: 4 levels, 21 lessons
      </NavigationButton>
      <h2>Reference</h2>
      <NavigationButton mark="A" isCurrent={view === 'glossary'} onClick={() => onShow('glossary')}>
        Glossary ({trainingGlossary.length})
      </NavigationButton>
      <NavigationButton mark="←" onClick={close}>
        Back to the app
      </NavigationButton>
    </nav>
  );
}

interface NavigationButtonProps {
  mark: ReactNode;
  isCurrent?: boolean;
  onClick: () => void;
  children: ReactNode;
}

/**
 * The mark is hidden from screen readers, so the children alone name the button.
 */
function NavigationButton({ mark, isCurrent = false, onClick, children }: NavigationButtonProps) {
  return (
    <button type="button" aria-current={isCurrent && 'page'} onClick={onClick}>
      <span className="learn-mark" aria-hidden>
        {mark}
      </span>
      {children}
    </button>
  );
}
