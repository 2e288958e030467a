/*
 * Collects the options of a web site, builds it as a zip from the open schedule and saves that on
 * the device or as a download. The choices live in the dialog's own state until the button starts
 * publish through useAction, which supplies the progress text and the test whether the run still
 * counts. The order is fixed: load the packer, build the pages, make the file, test, save, report,
 * close.
 */
import { useState } from 'react';
import { counted } from '../../basics/texts';
import { projectTitle } from '../../core/schedule/project-title';
import type { Schedule } from '../../core/schedule/schedule';
import { type WebSiteTheme, type WebSiteTopic, webSiteFolder, webSiteTopics } from '../../interchange/website/topics';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers } from '../../panes/dialog/side-buttons';
import { isNativeShell } from '../../platform/device';
import { fileParts, saveBlob, saveToDevice } from '../../platform/files';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { CheckBox, type Choice, FieldGroup, Select } from '../../ui/controls/choices';
import { Field, TextInput } from '../../ui/controls/fields';
import { ActionMessage, type Running, showing, useAction } from '../../ui/use-action';

const themes: readonly Choice<WebSiteTheme>[] = [
  ['classic', 'P6 classic'],
  ['light', 'Light'],
];

/** Offers the open project as a web site that opens from a folder. */
export function PublishWebSiteDialog({ schedule }: { schedule: Schedule }) {
  const { projectCode, projectName } = schedule;
  // Only the first render takes the title from the schedule. After that the field belongs to the
  // user.
  const [title, setTitle] = useState(projectTitle(schedule));
  const [description, setDescription] = useState('');
  // All topics are ticked at first. A topic that is unticked and ticked again goes to the end: a,
  // b, c without a is b, c, and with it again b, c, a.
  const [topics, setTopics] = useState<readonly WebSiteTopic[]>(webSiteTopics.map(({ id }) => id));
  const [theme, setTheme] = useState<WebSiteTheme>('classic');
  const [publishedBy, setPublishedBy] = useState('');
  const publishing = useAction();

  const publish = async ({ say, isLatest }: Running) => {
    // The packing library is loaded with it.
    const { packWebSiteInSteps } = await import('../../interchange/website/archive');
    // The texts are trimmed here and not while typing, which would swallow the space between two
    // words. A title of spaces only falls back to the project name.
    const options = {
      title: title.trim() || projectName,
      description: description.trim(),
      topics,
      theme,
      publishedBy: publishedBy.trim(),
    };
    // The packer is handed the add function to deliver its parts. Its promise must be awaited
    // before the blob is asked for, or the file would be made from an unfinished set. It resolves
    // to the number of pages, which the status text needs.
    const archive = fileParts();
    const pages = await showing(say, 'Building the pages…', packWebSiteInSteps(schedule, options, archive.add));
    // The test below follows the long waits and precedes the first lasting effect, so an outdated
    // run saves no file, sets no status and does not close a dialog opened since.
    const file = await archive.blob('application/zip');
    // The dialog was closed meanwhile.
    if (!isLatest()) return;
    const name = `${webSiteFolder(projectCode)}.zip`;
    // On the phone only this tells whether the file was written.
    if (isNativeShell()) await saveToDevice(name, file);
    else saveBlob(name, file);
    // Reached only when saving did not throw. A failure skips both the status text and the
    // closing, so the dialog stays open with its entries.
    projectStore
      .getState()
      .setStatus(
        `Published ${counted(pages, 'page')} to ${name}. Unzip it and open index.html, or copy the folder to a web server or SharePoint library.`,
      );
    closeP6Dialog();
  };

  // The button is disabled while a run is busy, so a second click cannot start another.
  const foot = (
    <>
      <SideAnswers label="Publish" kind="run" disabled={publishing.busy} onClick={() => void publishing.run(publish)} />
    </>
  );
  return (
    <P6DialogFrame title="Publish Project Web Site" width={640} help="publish-website" foot={foot}>
      <Field label="Web site name">
        <TextInput value={title} onChange={setTitle} />
      </Field>
      <Field label="Web site description">
        <textarea
          rows={3}
          placeholder="Shown on the overview page"
          value={description}
          onChange={({ target }) => setDescription(target.value)}
        />
      </Field>
      <FieldGroup label="Topics">
        {webSiteTopics.map(({ id, heading }) => (
          <CheckBox
            key={id}
            label={heading}
            checked={topics.includes(id)}
            onChange={(isChosen) => setTopics(isChosen ? [...topics, id] : topics.filter((other) => other !== id))}
          />
        ))}
        <p className="muted">The project overview page is always included.</p>
      </FieldGroup>
      <div className="halves">
        <Field label="Theme">
          <Select value={theme} options={themes} onChange={setTheme} />
        </Field>
        <Field label="Published by (optional)">
          <TextInput value={publishedBy} onChange={setPublishedBy} />
        </Field>
      </div>
      <p className="muted">
        The site is plain HTML with no scripts: one page per topic, a shared stylesheet and relative links. It downloads
        as a zip.
      </p>
      <ActionMessage action={publishing} />
    </P6DialogFrame>
  );
}
