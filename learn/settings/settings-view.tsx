/*
 * Shows four independent cards: whether the browser can store progress, the name for the
 * certificate, export and import, and erasing. They share no state of their own; what they change
 * goes through the course store, so a name brought by an import also reaches the name field.
 * Results are also made known to screen readers, by say or by a live region.
 */
import { useRef, useState } from 'react';
import { messageOf } from '../../src/basics/errors';
import { counted } from '../../src/basics/texts';
import { pickFile, saveBlob } from '../../src/platform/files';
import { removeStored, writeStored } from '../../src/platform/local-storage';
import { showOnArrival } from '../pieces/focus';
import { Verdict } from '../pieces/verdict';
import { courseStore, eraseProgress, go, KEY, save, say, useSave } from '../state/course';
import { progressText, readProgressText } from './progress-file';
import './settings.css';

/** Where the progress is kept, the name on the certificate, and how progress moves to another machine or is erased. */
export function SettingsView() {
  return (
    <>
      <StorageCard />
      <NameCard />
      <TransferCard />
      <ResetCard />
    </>
  );
}

function StorageCard() {
  // Given as a function, so the trial write happens on mounting and not at later renders.
  const [isAvailable] = useState(canStore);
  return (
    <header className="card">
      <h1>Progress and settings</h1>
      <p>
        All progress is stored locally in this browser under a single key. Nothing is sent anywhere — the application
        makes no network requests at all.
      </p>
      <p className="muted sm">
        {isAvailable ? (
          'Storage is available — progress persists between sessions.'
        ) : (
          <>
            <b className="danger">Local storage is unavailable in this browser context.</b> The app works fully, but
            progress will be lost when you close the tab. Use Export before closing.
          </>
        )}
      </p>
    </header>
  );
}

/** Tried with a key that nothing else uses. */
function canStore(): boolean {
  // A key of its own, so that the trial does not overwrite the progress under KEY.
  const trial = `${KEY}.t`;
  const isKept = writeStored(trial, 1);
  // Matched by equality: the trial key begins with KEY, and the progress itself has to stay.
  removeStored((key) => key === trial);
  return isKept;
}

/** The longest name that is kept. */
const nameLength = 60;

/**
 * The field shows a draft, and nothing is stored until the form is submitted.
 */
function NameCard() {
  const stored = useSave((S) => S.name);
  // What is typed gives way once an import or another window has stored another name.
  const [typed, setTyped] = useState({ over: stored, name: stored });
  // The draft holds only while the stored name is the one it was typed over. With "A" stored and
  // "AB" typed, the field shows "AB"; once an import stores "C", it shows "C".
  const name = typed.over === stored ? typed.name : stored;
  const [isSaved, setSaved] = useState(false);
  return (
    <section className="card">
      <h2>Your name on the certificate</h2>
      <form
        className="rowbtns"
        onSubmit={(event) => {
          // Otherwise the browser would submit the form itself and load the page anew.
          event.preventDefault();
          const kept = name.slice(0, nameLength);
          save((S) => ({ ...S, name: kept }));
          // The draft now lies over the name just stored; with the former one it would count as
          // outdated. A name of 70 characters is stored as its first 60, while the field goes on
          // showing all 70.
          setTyped({ over: kept, name });
          setSaved(true);
          say('Name saved');
        }}
      >
        <input
          className="textin"
          placeholder="Full name"
          aria-label="Your name"
          value={name}
          onChange={({ target }) => setTyped({ over: stored, name: target.value })}
        />
        <button type="submit" className="btn sec">
          {isSaved ? 'Saved ✓' : 'Save name'}
        </button>
      </form>
    </section>
  );
}

/**
 * Export takes the progress from the store at the moment of the click, so this card needs no
 * redraw when progress changes.
 */
function TransferCard() {
  const [result, setResult] = useState<{ kind: 'ok' | 'no'; lead: string; text: string } | null>(null);

  const importProgress = async () => {
    const file = await pickFile('application/json,.json');
    // Without a file, the result of an earlier import stays on display.
    if (!file) return;
    try {
      // Throws before anything is saved, so a file that is refused leaves the present progress as
      // it was.
      const imported = readProgressText(await file.text());
      // The imported record replaces the present one except for the route, so the learner stays in
      // this view and is not taken to where the file was exported.
      save(({ route }) => ({ ...imported, route }));
      // Lessons read are the keys of a map, so their number is that of the keys.
      const read = Object.keys(imported.read).length;
      setResult({ kind: 'ok', lead: 'Progress imported.', text: `${counted(read, 'lesson')} read.` });
    } catch (error) {
      // The reason shown may come from the check of the progress or from the JSON parser.
      setResult({ kind: 'no', lead: 'Could not read that file.', text: messageOf(error) });
    }
  };

  return (
    <section className="card">
      <h2>Move your progress between machines</h2>
      <p className="muted sm">
        Export writes a .json file. Import reads it back and replaces everything currently stored.
      </p>
      <div className="rowbtns">
        <button
          type="button"
          className="btn"
          onClick={() =>
            saveBlob('vantrel-learn-progress.json', progressText(courseStore.getState().S), 'application/json')
          }
        >
          Export save
        </button>
        <button type="button" className="btn sec" onClick={() => void importProgress()}>
          Import save
        </button>
      </div>
      <div aria-live="polite">
        {result && (
          <Verdict kind={result.kind} lead={result.lead}>
            <p>{result.text}</p>
          </Verdict>
        )}
      </div>
    </section>
  );
}

function ResetCard() {
  // Erasing takes two steps: the first button only opens the question, and the one inside it
  // erases.
  const [isAsking, setAsking] = useState(false);
  const opener = useRef<HTMLButtonElement>(null);
  return (
    <section className="card reset">
      <h2>Reset progress</h2>
      <p>This erases lessons read, answers, reviews and the final assessment result. It cannot be undone.</p>
      <button
        type="button"
        className="btn gh"
        ref={opener}
        onClick={() => {
          setAsking(true);
          say('Are you certain? Everything will be erased.');
        }}
      >
        Reset progress…
      </button>
      {isAsking && (
        <Verdict kind="no" lead="Are you certain?">
          <p id="reset-warning">Everything will be erased.</p>
          <div className="rowbtns">
            <button
              type="button"
              className="btn red"
              aria-describedby="reset-warning"
              onClick={() => {
                eraseProgress();
                // A blank record already has this route, but go also raises the count of opened
                // views, by which the view is built anew.
                go('home');
                say('Progress reset');
              }}
            >
              Yes, erase everything
            </button>
            <button
              type="button"
              className="btn gh"
              ref={showOnArrival}
              onClick={() => {
                setAsking(false);
                // The Cancel button disappears with the question, and focus would be lost with it.
                // The opener is still there to take it.
                opener.current?.focus();
              }}
            >
              Cancel
            </button>
          </div>
        </Verdict>
      )}
    </section>
  );
}
