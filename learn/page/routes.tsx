/*
 * Maps a route string to the element that the page shows. viewOf splits the string into kind and
 * id, looks the kind up in the table, and lets withId find the record for the id. An unknown kind
 * or id yields nothing, and the home view takes its place.
 */
import type { ReactNode } from 'react';
import { CertificateView } from '../certificate/certificate-view';
import { DECISIONS } from '../content/decisions';
import { DEFECTS } from '../content/defect-boards';
import { DRILLS } from '../content/drills';
import { LESSONS } from '../content/lessons';
import { BOSSES } from '../content/reviews';
import { SEQUENCES } from '../content/sequences';
import { DecisionView } from '../decisions/decision-view';
import { DefectView } from '../defects/defect-view';
import { DrillListView } from '../drills/drill-list-view';
import { DrillView } from '../drills/drill-view';
import { FinalView } from '../final/final-view';
import { GlossaryView } from '../glossary/glossary-view';
import { HomeView } from '../home/home-view';
import { LessonView } from '../lesson/lesson-view';
import { ReviewView } from '../review/review-view';
import { SequenceView } from '../sequence/sequence-view';
import { BadgesView } from '../settings/badges-view';
import { SettingsView } from '../settings/settings-view';

/** The view of each kind of route; nothing where the id names none. */
const views: Record<string, (id: string) => ReactNode> = {
  lesson: (id) => withId(LESSONS, id, (lesson) => <LessonView lesson={lesson} />),
  boss: (id) => withId(BOSSES, id, (review) => <ReviewView review={review} />),
  master: () => <FinalView />,
  cert: () => <CertificateView />,
  badges: () => <BadgesView />,
  glossary: () => <GlossaryView />,
  drills: () => <DrillListView />,
  // An unknown drill leads to the list of drills, because the fallback here acts before the one in
  // viewOf.
  drill: (id) => withId(DRILLS, id, (drill) => <DrillView drill={drill} />) ?? <DrillListView />,
  defect: (id) => withId(DEFECTS, id, (board) => <DefectView board={board} />),
  seq: (id) => withId(SEQUENCES, id, (exercise) => <SequenceView exercise={exercise} />),
  decision: (id) => withId(DECISIONS, id, (scenario) => <DecisionView scenario={scenario} />),
  settings: () => <SettingsView />,
};

/** What a route such as "lesson:L4" shows; the map of the course where it names nothing. */
export function viewOf(route: string): ReactNode {
  // "lesson:L4" gives lesson and L4; "master" has no colon, so its id is an empty string.
  const [kind, id = ''] = route.split(':');
  // hasOwn keeps out names that each object inherits, such as toString. The route "home" has no
  // entry in the table and reaches HomeView by the fallback.
  return (Object.hasOwn(views, kind) && views[kind](id)) || <HomeView />;
}

function withId<Item extends { id: string }>(
  items: Item[],
  id: string,
  view: (item: Item) => ReactNode,
): ReactNode | undefined {
  // Ids are compared exactly, case included, and the first match wins.
  const item = items.find((known) => known.id === id);
  return item && view(item);
}
