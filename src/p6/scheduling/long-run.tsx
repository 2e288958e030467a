import { type ReactNode, useState } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import { afterNextPaint } from '../../ui/timing';

/** From this many activities on, a run holds up the page long enough to be announced. */
const longRunFrom = 5000;

interface LongRun {
  /** Does work that holds up the page. In a large project, the notice says so first. */
  start: (announcement: string, run: () => void) => Promise<void>;
  notice: ReactNode;
}

/** For dialogs that start a run over the whole project. */
export function useLongRun({ activities }: Schedule): LongRun {
  const [announcement, setAnnouncement] = useState('');
  const start: LongRun['start'] = async (text, run) => {
    if (announcement) return;
    if (activities.length >= longRunFrom) {
      setAnnouncement(text);
      await afterNextPaint();
      setAnnouncement('');
    }
    run();
  };
  const notice = (
    <p className="muted" role="status">
      {announcement}
    </p>
  );
  return { start, notice };
}
