/*
 * Draws the offer that the autosave store holds, and nothing while there is none. Both buttons
 * hand that same offer to last-session, which takes it out of the store and later puts the next
 * one in, so the banner comes and goes by the store alone and keeps no state of its own.
 */
import { History } from 'lucide-react';
import { formatLocalDateTime } from '../../basics/dates';
import { counted } from '../../basics/texts';
import { sampleModelKeyForFile } from '../../interchange/samples/registry';
import { autosaveStore } from '../../state/autosave-store';
import { ToolButton } from '../../ui/controls/tool-button';
import { forgetOffer, restoreSession } from './last-session';
import './restore-banner.css';

/** Offers a session that has been left. It may stay for long and has buttons, so it takes a line of its own and covers nothing. */
export function RestoreBanner() {
  const offer = autosaveStore.useValue((state) => state.offer);
  if (!offer) return null;
  const { projectCode, linkCount, savedAt, modelFileName, isUnsaved } = offer;
  const saved = formatLocalDateTime(savedAt);
  // The hint to re-open a model appears only for a named file that has no sample key. Without a
  // model name there is no hint.
  const needsModel = modelFileName !== null && sampleModelKeyForFile(modelFileName) === null;
  return (
    <section className="restore-banner" aria-label="Last session">
      <History size={15} aria-hidden />
      <p>
        Restore your last session? <b>{projectCode}</b>, {counted(linkCount, 'link')}
        {saved && `, saved ${saved}`}.{isUnsaved && <b> It holds changes that no place has stored.</b>}
        {needsModel && ` Re-open ${modelFileName} afterwards to see the links.`}
      </p>
      <ToolButton label="Restore" primary onClick={() => restoreSession(offer)} />
      <ToolButton label="Discard" onClick={() => forgetOffer(offer)} />
    </section>
  );
}
