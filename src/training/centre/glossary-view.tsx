/*
 * Shows the glossary with a search field above it; the search text belongs to the parent, and each
 * change of it comes back as a new drawing with the entries filtered again.
 */
import { SearchInput } from '../../ui/controls/search-input';
import { matchingEntries } from './glossary';

interface GlossaryViewProps {
  search: string;
  onSearch: (search: string) => void;
}

/** The words that the application uses. */
export function GlossaryView({ search, onSearch }: GlossaryViewProps) {
  // The terms are the React keys of the list, so no two entries may share one. An empty search
  // matches every entry, so the “No term” message needs a text that is found nowhere.
  const entries = matchingEntries(search);
  return (
    <div className="learn-glossary">
      <h1>Glossary</h1>
      <SearchInput
        aria-label="Search terms"
        placeholder="Search terms, e.g. float"
        value={search}
        autoFocus
        onChange={onSearch}
      />
      {entries.length === 0 ? (
        <p role="status">No term matches “{search}”.</p>
      ) : (
        <dl>
          {entries.map(({ term, alt, def }) => (
            <div key={term} className="learn-card">
              <dt>
                {term}
                {alt && <span> · {alt}</span>}
              </dt>
              <dd>{def}</dd>
            </div>
          ))}
        </dl>
      )}
      <p className="learn-note">The Planning &amp; Controls course has its own glossary of 69 planning terms.</p>
    </div>
  );
}
