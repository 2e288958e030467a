/*
 * Shows a documentation page in a dialog when a link button is pressed. The page's Markdown comes
 * through a dynamic import, guideOf has readGuide parse it into a title and blocks, and the
 * component it returns draws each block with Block, Table and GuideText. The open state lives in
 * GuideLink alone; the dialog and the guard around it both get the same close function.
 */
import { type ComponentType, Suspense, useState } from 'react';
import { createPortal } from 'react-dom';
import { GuardedPart } from '../../../panes/guarded-part';
import { TitledDialog } from '../../../ui/dialogs/titled-dialog';
import { latePart } from '../../../ui/late-part';
import { GuideText } from './guide-text';
import './guide.css';
import { type GuideBlock, readGuide } from './read-guide';

/** The pages of the repository that are part of the application. */
const guides = {
  'cloud folder': latePart(async () => guideOf((await import('../../../../docs/CLOUD_STORAGE.md?raw')).default)),
  server: latePart(async () => guideOf((await import('../../../../docs/SERVER.md?raw')).default)),
};

interface GuideLinkProps {
  guide: keyof typeof guides;
  children: string;
}

/** Opens a page that tells how to set something up, over the settings that it speaks of. */
export function GuideLink({ guide, children }: GuideLinkProps) {
  const [isOpen, setIsOpen] = useState(false);
  const close = () => setIsOpen(false);
  // The component comes from the module-level table, so its identity is stable between renders;
  // one made here would remount the dialog each time.
  const Guide = guides[guide];
  return (
    <>
      <button type="button" className="link" onClick={() => setIsOpen(true)}>
        {children}
      </button>
      {isOpen &&
        createPortal(
          <GuardedPart onClose={close}>
            <Suspense>
              <Guide onClose={close} />
            </Suspense>
          </GuardedPart>,
          document.body,
        )}
    </>
  );
}

function guideOf(page: string): ComponentType<{ onClose: () => void }> {
  const { title, blocks } = readGuide(page);
  // Parsing happens before this component is made, so reopening or redrawing it reuses the same
  // title and blocks.
  return ({ onClose }) => (
    <TitledDialog title={title} width={820} className="guide" onClose={onClose}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll only what has the focus */}
      <article tabIndex={0} data-autofocus>
        {blocks.map((block, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the page never changes
          <Block key={place} block={block} />
        ))}
      </article>
    </TitledDialog>
  );
}

function Block({ block }: { block: GuideBlock }) {
  switch (block.kind) {
    case 'heading':
      return (
        <h3>
          <GuideText text={block.text} />
        </h3>
      );
    case 'code':
      // Code skips GuideText, so asterisks and brackets in it stay as written.
      return <pre>{block.text}</pre>;
    case 'table':
      return <Table rows={block.rows} />;
    case 'steps':
    case 'points': {
      // Items are keyed by their text, so they must differ within a list.
      const List = block.kind === 'steps' ? 'ol' : 'ul';
      return (
        <List>
          {block.items.map((text) => (
            <li key={text}>
              <GuideText text={text} />
            </li>
          ))}
        </List>
      );
    }
    default:
      return (
        <p className={block.kind === 'note' ? 'settings-notice' : undefined}>
          <GuideText text={block.text} />
        </p>
      );
  }
}

/**
 * The first row is the head, since readGuide has already dropped the dashed line. [['a', 'b'],
 * ['`c`', 'd']] gives the heads a and b and one body row, keyed by its first cell.
 */
function Table({ rows: [head, ...rows] }: { rows: string[][] }) {
  return (
    <table>
      <thead>
        <tr>
          {head.map((text) => (
            <th key={text}>{text}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map(([name, ...cells]) => (
          <tr key={name}>
            {[name, ...cells].map((text) => (
              <td key={text}>
                <GuideText text={text} />
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
