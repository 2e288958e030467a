/*
 * Wraps TableView so that pressing a row hands its id to openActivityFromWidget, as long as
 * useLeadingOn allows it.
 */
import type { ComponentProps } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import { useLeadingOn } from './leading-on';
import { openActivityFromWidget } from './open-activity';
import { TableView } from './table-view';

type Props<Row extends object> = Omit<ComponentProps<typeof TableView<Row>>, 'onPress' | 'pressHint' | 'isChosen'>;

/** A table whose rows lead to their activities in the schedule. */
export function ActivitiesTable<Row extends { id: string }>(props: Props<Row> & { schedule: Schedule }) {
  const { schedule, ...table } = props;
  // While cards are arranged or printed, the table gets no onPress, so its rows lead nowhere.
  if (!useLeadingOn()) return <TableView {...table} />;
  return (
    <TableView {...table} pressHint="Open in the schedule" onPress={({ id }) => openActivityFromWidget(schedule, id)} />
  );
}
