/*
 * Draws the page header from the saved course: a menu button, three counts of finished work and a
 * bar for the whole course. The counts and the percentage come from one call of `progressOf`, so
 * they describe the same save, and the totals are the lengths of the content lists. The bar has
 * its own minimum, so at 0 percent the text says 0% while the bar is filled to 0.02.
 */
import { LESSONS } from '../content/lessons';
import { BOSSES } from '../content/reviews';
import { ProgressBar } from '../pieces/progress-bar';
import { useSave } from '../state/course';
import { progressOf } from '../state/progress';

interface TopBarProps {
  /**
   * Belongs to the parent. A click only calls `onMenu`, and the button reports the new state once
   * this comes back changed.
   */
  isMenuOpen: boolean;
  onMenu: () => void;
}

/** How far the learner has got, over every view. */
export function TopBar({ isMenuOpen, onMenu }: TopBarProps) {
  const { read, answered, reviews, percent } = progressOf(useSave((S) => S));
  return (
    <header className="topbar no-print">
      <button
        type="button"
        className="menubtn"
        aria-label="Toggle navigation"
        aria-expanded={isMenuOpen}
        onClick={onMenu}
      >
        ☰
      </button>
      <Chip caption="Lessons read" value={`${read} / ${LESSONS.length}`} />
      <Chip caption="Checks" value={`${answered} / ${LESSONS.length}`} />
      <Chip caption="Level reviews" value={`${reviews} / ${BOSSES.length}`} />
      <div className="coursebar">
        <div>
          <span>course progress</span>
          <b>{percent}%</b>
        </div>
        {/* Also an empty course shows a sliver. */}
        <ProgressBar share={Math.max(2, percent) / 100} />
      </div>
    </header>
  );
}

function Chip({ caption, value }: { caption: string; value: string }) {
  return (
    <div className="chip" title={caption}>
      <span>{caption}</span>
      <b>{value}</b>
    </div>
  );
}
