import { counted, fewOf, nounFor } from '../../basics/texts';
import { mergeProjectsInSteps } from '../../core/merged-projects/merge';
import { afterNextPaint, runInSteps } from '../../ui/timing';
import { openAlone, openInstead } from '../files/open-from-backend';
import { replaceProject } from '../files/replace-project';

/**
 * Opens several stored projects as one network, in which each is a band; a single one that is left of them opens alone.
 * False when the user keeps what is open.
 */
export function openProjectsTogether(ids: readonly string[]): Promise<boolean> {
  return openInstead(ids, async (projects, backend) => {
    if (projects.length === 1) return () => openAlone(projects[0]);
    // The server may have another release of the application by the time they are saved.
    const { noteAsStored } = await import('../files/save-merged-projects');
    const members = projects.map(({ copies, schedule }) => ({ copies, schedule }));
    const merged = await runInSteps(mergeProjectsInSteps(members));
    // Taking the network in and drawing it is long enough for a stretch of its own.
    await afterNextPaint();
    return () => {
      replaceProject(merged);
      noteAsStored(merged, backend);
      const linked = projects.flatMap(({ project, schedule }) =>
        project.links.length > 0 ? schedule.projectCode : [],
      );
      return [
        `Opened ${counted(projects.length, 'project')} together: ${merged.projectCode}.`,
        'Press F9 to schedule them as one network; Commit saves each project back.',
        ...(linked.length > 0
          ? [`To see the 4D links of ${fewOf(linked)}, open ${nounFor(linked.length, 'it', 'each')} alone.`]
          : []),
      ].join(' ');
    };
  });
}
