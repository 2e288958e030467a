import { projectStore } from '../../state/project-store';
import { useDiagramFilter, useInPlaceOfTable } from '../../state/table-rows';
import { ActivityNetworkView } from './activity-network-view';

/** The network in the place of the activity table: it shows the activities that the filters let pass. */
export function ActivityNetwork() {
  const { only, bright } = useDiagramFilter();
  useInPlaceOfTable(() => (only ? [...only] : projectStore.getState().schedule!.activities.map(({ id }) => id)));
  return <ActivityNetworkView only={only} bright={bright} isOnTop />;
}
