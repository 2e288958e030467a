import { messageOf } from '../../../basics/errors';
import { andMore, counted, fewOf, nounFor } from '../../../basics/texts';
import { goOnAsCopy, inTurnAt, storeVersion } from '../../../commands/files/pending-saves';
import type { ProjectListEntry } from '../../../interchange/team/project-list';
import { copyRead } from '../../../state/stored-copy';
import type { StorageBackend } from '../../../storage/backend';
import type { Choices } from '../../../ui/dialogs/questions';
import { copyDashboards } from './copy-dashboards';
import { copyStructure } from './copy-structure';

interface Dialogue {
  confirm: (question: string, choices: Choices) => Promise<boolean>;
  say: (progress: string) => void;
}

/**
 * Copies every project into the cloud folder under its own id, with the structure and the dashboards that the folder
 * lacks, and tells how it went. A project that it holds already may be the team's later work, and is replaced only after
 * one question. What is open of them belongs to the folder's from then on, so that its next save makes no second project
 * there.
 */
export async function copyProjects(
  source: StorageBackend,
  folder: StorageBackend,
  { confirm, say }: Dialogue,
): Promise<string> {
  const all = await source.listProjects();
  const ownIds = new Set(all.map(({ id }) => id));
  const held = (await folder.listProjects()).filter(({ id }) => ownIds.has(id));
  const kept = held.length > 0 && !(await confirm(replaceQuestion(held), choices)) ? held : [];
  const keptIds = new Set(kept.map(({ id }) => id));
  const wanted = all.filter(({ id }) => !keptIds.has(id));
  for (const { id } of kept)
    goOnAsCopy({ place: source.place, id, version: 0 }, { place: folder.place, id, version: 0 });

  await copyStructure(source, folder);
  let copied = 0;
  for (const [index, { id, code }] of wanted.entries()) {
    say(`Copying ${index + 1} of ${wanted.length}…`);
    try {
      if (await copyProject(source, folder, id)) copied++;
    } catch (cause) {
      const howFar = `Copied ${copied} of ${counted(wanted.length, 'project')}`;
      throw new Error(`${howFar}, then ${code} failed: ${messageOf(cause)}`, { cause });
    }
  }
  const dashboards = await copyDashboards(source, folder);
  const left = listed(kept.length > 0 && counted(kept.length, 'project'), dashboards.kept);
  const told = [
    `Copied ${listed(counted(copied, 'project'), dashboards.copied)} from this browser to the cloud folder.`,
    ...(left ? [`Left ${left} in the folder unchanged.`] : []),
    ...Array.from(
      dashboards.failures,
      ([reason, names]) =>
        `${nounFor(names.length, 'A dashboard was', 'Dashboards were')} not copied: ${fewOf(names)}. ${reason}`,
    ),
  ].join(' ');
  if (dashboards.failures.size > 0) throw new Error(told);
  return told;
}

/** "3 projects and 1 dashboard", without what there is none of. */
function listed(projects: string | false, dashboards: number): string {
  return [projects, dashboards > 0 && counted(dashboards, 'dashboard')].filter(Boolean).join(' and ');
}

/** A function of its own, so that the project is let go before the next one is read. */
async function copyProject(source: StorageBackend, folder: StorageBackend, id: string): Promise<boolean> {
  const stored = await source.getProject(id);
  if (!stored) return false;
  // The folder counts versions of its own, and the team need not hear of other places.
  const { filedAnew: _, copies: _others, ...project } = stored.project;
  const copy = await inTurnAt(folder, () => storeVersion(folder, { id }, project));
  goOnAsCopy(copyRead(source, id, stored), copy);
  return true;
}

const mostNamed = 12;
const choices: Choices = { no: 'Keep', yes: 'Replace' };

function replaceQuestion(held: ProjectListEntry[]): string {
  const lines = held
    .slice(0, mostNamed)
    .map(({ code, name, updatedBy }) => `• ${code} ${name}${updatedBy ? ` (last saved by ${updatedBy})` : ''}`);
  if (held.length > mostNamed) lines.push(andMore(held.length - mostNamed));
  const them = nounFor(held.length, 'it', 'them');
  return [
    `The cloud folder already holds ${held.length} of this browser's projects:`,
    ...lines,
    '',
    `Keep ${them} and copy only the others, or replace ${them}? Replacing loses what the team has saved there since.`,
  ].join('\n');
}
