import type { ReactNode } from 'react';

const spans = /\*\*(.+?)\*\*|`(.+?)`|\[(.+?)\]\((.+?)\)/g;

/** A text of a guide with its bold words, code and links. Whatever else stands there is shown as it is. */
export function GuideText({ text }: { text: string }): ReactNode {
  const parts: ReactNode[] = [];
  let end = 0;
  for (const { 0: whole, 1: bold, 2: code, 3: label, 4: address, index } of text.matchAll(spans)) {
    parts.push(text.slice(end, index));
    if (bold)
      parts.push(
        <b key={index}>
          <GuideText text={bold} />
        </b>,
      );
    else if (code) parts.push(<code key={index}>{code}</code>);
    else parts.push(<GuideLinkTo key={index} label={label} address={address} />);
    end = index + whole.length;
  }
  return [...parts, text.slice(end)];
}

/** What lies in the repository cannot be opened from here. */
function GuideLinkTo({ label, address }: { label: string; address: string }) {
  if (!address.startsWith('https://')) return label;
  return (
    <a className="link" href={address} target="_blank" rel="noreferrer">
      {label}
    </a>
  );
}
