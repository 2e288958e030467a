import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';

/** What a section of the details is given. */
export interface SectionProps {
  schedule: Schedule;
  activity: Activity;
}
