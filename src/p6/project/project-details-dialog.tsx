/*
 * Puts six views of the same schedule behind tabs in one dialog frame. It holds no state and
 * passes no callbacks: each tab gets the project, and a tab that edits sees to that itself, as
 * GeneralDetails does through editProject.
 */
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { DetailTabs } from '../../ui/controls/tabs';
import { CodeDetails } from './code-details';
import { DateDetails } from './date-details';
import { DefaultDetails } from './default-details';
import { GeneralDetails } from './general-details';
import { ProjectSummary } from './project-summary';
import { SettingDetails } from './setting-details';

/** Edits what the project says of itself. Every field is taken as it is typed. */
export function ProjectDetailsDialog({ schedule: project }: { schedule: Schedule }) {
  // All six elements are created at each render, but React runs a tab's component only once
  // DetailTabs puts its element into the tree.
  return (
    <P6DialogFrame title={`Project Details – ${project.projectCode}`} width={760} help="project-details">
      <DetailTabs
        tabs={[
          ['General', <GeneralDetails key="general" project={project} />],
          ['Dates', <DateDetails key="dates" project={project} />],
          ['Defaults', <DefaultDetails key="defaults" project={project} />],
          ['Settings', <SettingDetails key="settings" project={project} />],
          ['Codes', <CodeDetails key="codes" project={project} />],
          ['Summary', <ProjectSummary key="summary" project={project} />],
        ]}
      />
    </P6DialogFrame>
  );
}
