/*
 * Shows one portfolio in two tabs, a form for its name and description and a grid that ticks the
 * stored projects it holds. It keeps no state of its own: the portfolio comes in as a prop, an
 * edit goes up through onChange as a function, and the changed portfolio comes back with the next
 * render. The project list is handed in as well, so both tabs depend on their caller for loading
 * and saving.
 */
import { type Portfolio, withProjectInPortfolio } from '../../core/company/project-portfolio';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { fieldsNamedBy, TickBox } from '../../panes/field-columns';
import { noneYet } from '../../ui/controls/empty-list';
import { Field, TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { DetailTabs } from '../../ui/controls/tabs';
import { focusToRetype } from '../../ui/focus';
import type { ListedProjects } from '../stored-projects/use-listed-projects';

interface PageProps {
  portfolio: Portfolio;
  /**
   * Takes a function and not a finished portfolio, so that an edit builds on the portfolio as it
   * is at the time of writing, not on the one last rendered.
   */
  onChange: (change: (portfolio: Portfolio) => Portfolio) => void;
}

interface PortfolioDetailsProps extends PageProps {
  /** Its name gets the focus, to be typed. */
  isNew: boolean;
  /** The projects to choose from; undefined while they are listed. */
  stored: ListedProjects | undefined;
}

/** What a portfolio is called, and which projects are in it. */
export function PortfolioDetails({ isNew, stored, ...page }: PortfolioDetailsProps) {
  return (
    <DetailTabs
      tabs={[
        ['General', <GeneralPage key="general" isNew={isNew} {...page} />],
        ['Projects', <ProjectsPage key="projects" stored={stored} {...page} />],
      ]}
    />
  );
}

function GeneralPage({ portfolio, isNew, onChange }: PageProps & Pick<PortfolioDetailsProps, 'isNew'>) {
  const { name, description } = portfolio;
  return (
    <>
      <Field label="Name">
        <TextInput
          ref={isNew ? focusToRetype : undefined}
          value={name}
          onChange={(typed) => onChange((edited) => ({ ...edited, name: typed }))}
        />
      </Field>
      <Field label="Description">
        <textarea
          rows={4}
          value={description}
          onChange={({ target: { value } }) => onChange((edited) => ({ ...edited, description: value }))}
        />
      </Field>
    </>
  );
}

const field = fieldsNamedBy<ProjectListEntry>();

function ProjectsPage({ portfolio, stored, onChange }: PageProps & Pick<PortfolioDetailsProps, 'stored'>) {
  // Built anew at each render, so that the ticks follow the prop. An ID whose project is not
  // listed simply gets no row.
  const ids = new Set(portfolio.projectIds);
  const columns: GridColumn<ProjectListEntry>[] = [
    field({ head: 'In', width: 44, align: 'center' }, TickBox, ({ id, code }) => ({
      title: `${code} in ${portfolio.name}`,
      value: ids.has(id),
      // Works on the edited portfolio it is given and not on the rendered one, so that two quick
      // ticks do not undo each other.
      onChange: (isIn) => onChange((edited) => withProjectInPortfolio(edited, id, isIn)),
    })),
    { head: 'Project ID', width: 170, cell: ({ code }) => code },
    { head: 'Project Name', cell: ({ name }) => name },
  ];
  // An empty grid has three meanings, told apart by its text: still loading while stored is
  // undefined, a listing that failed, or a database without projects.
  return (
    <Grid
      label={`Projects in ${portfolio.name}`}
      columns={columns}
      rows={stored?.entries ?? []}
      keyOf={({ id }) => id}
      isList
      isLong
      height={220}
      empty={
        stored
          ? stored.failure || noneYet('projects in the database', 'Open or import a schedule, then save it.')
          : 'Loading…'
      }
    />
  );
}
