import { ArrowLeft } from 'lucide-react';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { type Command, hasProject, isEnabled, runCommand } from '../../commands/command';
import { configStore } from '../../state/config-store';
import { projectStore } from '../../state/project-store';
import { useToolbarKeys } from '../../ui/controls/toolbar-keys';
import { keepFocusIn } from '../../ui/focus';
import { isUppermost, useLayer } from '../../ui/layers';
import { swallowSecondClick } from '../../ui/second-click';
import { frameStore } from '../frame/frame-store';
import './backstage.css';
import { type BackstageEntry, type BackstageTile, backstageEntries } from './pages';

/** The File page: what is done with the project as a whole. It covers the layout until something has been chosen. */
export function Backstage() {
  const screen = useRef<HTMLDivElement>(null);
  const isOpen = projectStore.useValue(hasProject);
  const [chosen, setChosen] = useState(isOpen ? 'Info' : 'New');
  useLayer(screen, currentEntry);
  // Where File was pressed lies the way back, and under the tiles lies the sheet.
  useLayoutEffect(() => {
    swallowSecondClick();
    return swallowSecondClick;
  }, []);
  // Heard on the document: the card of a lesson, to which Tab leads too, lies outside the page.
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || !isUppermost(screen.current)) return;
    if (event.key === 'Tab') keepFocusIn(screen.current!, event);
    else if (event.key === 'Escape') close();
  });
  useEffect(() => {
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
  const choose = ({ title, content }: BackstageEntry) => {
    if ('run' in content) runAfterClosing(content);
    else setChosen(title);
  };
  return (
    <div ref={screen} className="msp-backstage" data-shares-keys tabIndex={-1}>
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: the role comes with the keys */}
      <div className="bs-nav" aria-label="File" {...useToolbarKeys<HTMLDivElement>('vertical')}>
        <button type="button" className="bs-back" title="Back" aria-label="Back" onClick={close}>
          <ArrowLeft size={18} aria-hidden />
        </button>
        {backstageEntries.map((entry) => {
          const isOff = entry.needsProject && !isOpen;
          return (
            <button
              key={entry.title}
              type="button"
              className={entry.title === chosen ? 'active' : undefined}
              aria-current={entry.title === chosen ? 'page' : undefined}
              aria-disabled={isOff}
              onClick={({ currentTarget }) => {
                if (isOff) return;
                // The frame of the focus would stay around the entry that was chosen before.
                currentTarget.focus();
                choose(entry);
              }}
            >
              {entry.title}
            </button>
          );
        })}
      </div>
      <Page entry={backstageEntries.find(({ title }) => title === chosen)!} />
    </div>
  );
}

function Page({ entry: { title, content } }: { entry: BackstageEntry }) {
  if ('run' in content) return null;
  return (
    <main className="bs-page" aria-label={title}>
      <h1>{title}</h1>
      {content.intro}
      <div className="bs-columns">
        <div className={content.isWide ? 'bs-tiles wide' : 'bs-tiles'}>
          {content.tiles.map((tile) => (
            <Tile key={tile.title} tile={tile} />
          ))}
        </div>
        {content.facts}
      </div>
      {content.settings}
    </main>
  );
}

function Tile({ tile: { title, note, command } }: { tile: BackstageTile }) {
  const place = configStore.useValue(({ backend }) => backend.label);
  return (
    <button type="button" aria-disabled={!isEnabled(command)} onClick={() => runAfterClosing(command)}>
      <command.icon size={26} strokeWidth={1.5} aria-hidden />
      <span>
        <b>{title}</b>
        <small>{typeof note === 'string' ? note : note(place)}</small>
      </span>
    </button>
  );
}

function close(): void {
  frameStore.setState({ isBackstageOpen: false });
}

/** What a command opens or prints lies over the layout, not over this page. */
function runAfterClosing(command: Command): void {
  if (!isEnabled(command)) return;
  flushSync(close);
  void runCommand(command);
}

function currentEntry(screen: HTMLElement): HTMLElement | null {
  return screen.querySelector('[aria-current]');
}
