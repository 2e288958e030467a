/*
 * Shows one OBS element on two tabs and writes each edit straight to the schedule, with no draft
 * in between. The values come from the schedule and element given as props, and edits go out
 * through commitRecord and commitSchedule, so no state is held here. The list of WBS elements is
 * for reading, while the checkbox above it sets the project's own obsId.
 */
import { commitRecord, commitSchedule } from '../../commands/commit-schedule';
import { setProjectObs } from '../../core/edits/obs';
import { wbsPaths } from '../../core/schedule/lookups';
import { wbsOfObs } from '../../core/schedule/obs';
import type { ObsNode, Schedule, WbsNode } from '../../core/schedule/schedule';
import { CheckBox } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Field, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { DetailTabs } from '../../ui/controls/tabs';
import { focusToRetype } from '../../ui/focus';

interface PageProps {
  schedule: Schedule;
  element: ObsNode;
  /** Its name gets the focus, to be typed. */
  isNew?: boolean;
}

/** What an element of the organisation is called, and what it is responsible for. */
export function ObsDetails(page: PageProps) {
  return (
    <DetailTabs
      tabs={[
        ['General', <GeneralPage key="general" {...page} />],
        ['Responsibility', <ResponsibilityPage key="responsibility" {...page} />],
      ]}
    />
  );
}

function GeneralPage({ element, isNew }: PageProps) {
  // The fields are laid over the record that commitRecord hands in, not over the rendered element,
  // so typing a name leaves the description as the project has it.
  const set = (fields: Partial<ObsNode>) => commitRecord('obs', element, (edited) => ({ ...edited, ...fields }), 'OBS');
  return (
    <>
      <Field label="OBS Name">
        <TextInput ref={isNew ? focusToRetype : undefined} value={element.name} onChange={(name) => set({ name })} />
      </Field>
      <Field label="OBS Description">
        <textarea
          rows={3}
          value={element.description ?? ''}
          onChange={({ target }) => set({ description: target.value })}
        />
      </Field>
    </>
  );
}

function ResponsibilityPage({ schedule, element: { id } }: PageProps) {
  // Made once per drawing for the whole WBS, so that each row only has to look up its path by id.
  const paths = wbsPaths(schedule.wbs);
  const columns: GridColumn<WbsNode>[] = [
    { head: 'WBS', width: 180, cell: (wbs) => paths.get(wbs.id) },
    { head: 'WBS Name', cell: ({ name }) => name },
  ];
  // The project holds a single obsId: ticking the box puts this element in place of the one held
  // before, and clearing it leaves null.
  return (
    <>
      <CheckBox
        label={`Responsible manager of project ${schedule.projectCode}`}
        checked={schedule.obsId === id}
        onChange={(isResponsible) =>
          commitSchedule((project) => setProjectObs(project, isResponsible ? id : null), 'Project OBS')
        }
      />
      <Grid
        label="WBS elements it is responsible for"
        columns={columns}
        rows={wbsOfObs(schedule.wbs, id)}
        keyOf={(wbs) => wbs.id}
        isList
        isLong
        height={150}
        empty={noneYet('WBS elements', "Assign them in the WBS window's Responsible Manager column.")}
      />
    </>
  );
}
