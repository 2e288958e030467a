import { useState } from 'react';
import { createPortal } from 'react-dom';
import { TitledDialog } from '../../../ui/dialogs/titled-dialog';
import { GuideText } from './guide-text';
import './guide.css';
import { type GuideBlock, readGuide } from './read-guide';

/** The pages of the repository that are part of the application. */
const guides = {
  'cloud folder': () => import('../../../../docs/CLOUD_STORAGE.md?raw'),
  server: () => import('../../../../docs/SERVER.md?raw'),
};

interface GuideLinkProps {
  guide: keyof typeof guides;
  children: string;
}

/** Opens a page that tells how to set something up, over the settings that it speaks of. */
export function GuideLink({ guide, children }: GuideLinkProps) {
  const [page, setPage] = useState<string | null>(null);
  const open = async () => setPage((await guides[guide]()).default);
  return (
    <>
      <button type="button" className="link" onClick={() => void open()}>
        {children}
      </button>
      {page !== null && createPortal(<GuideDialog page={page} onClose={() => setPage(null)} />, document.body)}
    </>
  );
}

function GuideDialog({ page, onClose }: { page: string; onClose: () => void }) {
  const [{ title, blocks }] = useState(() => readGuide(page));
  return (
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
      return <pre>{block.text}</pre>;
    case 'table':
      return <Table rows={block.rows} />;
    case 'steps':
    case 'points': {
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
