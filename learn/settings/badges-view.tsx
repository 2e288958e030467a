/*
 * Lists the badges of the course and marks those whose ids stand in the stored progress. It only
 * reads: nothing here awards a badge, and the view is drawn again when the stored list changes.
 */
import { classNames } from '../../src/ui/class-names';
import { BADGES } from '../content/badges';
import { ProgressBar } from '../pieces/progress-bar';
import { useSave } from '../state/course';
import './settings.css';

/** The badges that an old progress file may have brought. */
export function BadgesView() {
  const earned = useSave(({ badges }) => badges);
  return (
    <>
      <header className="card">
        <h1>Badges</h1>
        <p>
          Twenty badges, each tied to a measurable demonstration of skill. None of them can be earned by time spent, by
          opening the app, or by revealing answers.
        </p>
        <ProgressBar share={earned.length / BADGES.length} tone="grn" />
        <p className="muted sm">
          {earned.length} of {BADGES.length} earned
        </p>
      </header>
      <ul className="grid g2 badges">
        {BADGES.map(({ id, n, d }) => {
          // Ids are looked up from the course's own list, so a stored id that it does not contain
          // gets no entry here, though it still counts in the total above.
          const isEarned = earned.includes(id);
          return (
            <li key={id} className={classNames('bg', isEarned ? 'got' : 'locked')}>
              <span className="star" aria-hidden>
                {isEarned ? '★' : '·'}
              </span>
              <div>
                <b>{n}</b>
                <p>{d}</p>
                {isEarned && <span className="pill done">earned</span>}
              </div>
            </li>
          );
        })}
      </ul>
    </>
  );
}
