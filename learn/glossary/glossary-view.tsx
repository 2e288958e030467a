/*
 * Lists the glossary and narrows it as the learner types. Only the search text is state; the
 * matching entries are worked out from it at every render.
 */
import { useState } from 'react';
import { SearchInput } from '../../src/ui/controls/search-input';
import { GLOSSARY } from '../content/glossary';
import './glossary.css';

/**
 * Sorted once, when the module loads. toSorted returns a new array, so the order of GLOSSARY
 * itself stays as it is. Terms also serve as React keys and must be unique.
 */
const terms = GLOSSARY.toSorted(([one], [other]) => one.localeCompare(other));

/** All terms, and a field to find some of them. */
export function GlossaryView() {
  const [search, setSearch] = useState('');
  const sought = search.toLowerCase();
  // An entry is a term, a category and a definition, and a match inside any one of them is enough:
  // "loa" finds "Float". An empty search is contained in every text, so it shows all terms.
  const shown = terms.filter((entry) => entry.some((text) => text.toLowerCase().includes(sought)));
  return (
    <>
      <header className="card">
        <h1>Glossary</h1>
        <p className="muted sm">{terms.length} terms, alphabetised. Type to filter by term, category or definition.</p>
        <SearchInput
          className="textin"
          style={{ width: '100%' }}
          placeholder="Search — try float, FIDIC, concurrency, calendar…"
          aria-label="Search the glossary"
          value={search}
          onChange={setSearch}
        />
        <p className="muted sm" aria-live="polite">
          {shown.length} of {terms.length} shown
        </p>
      </header>
      <section className="card" aria-label="Terms">
        {shown.length === 0 && <p className="muted">No terms match that search.</p>}
        <dl className="gloss">
          {shown.map(([term, category, definition]) => (
            <div className="gt" key={term}>
              <dt>
                <span className="cat">{category}</span>
                <b>{term}</b>
              </dt>
              <dd>{definition}</dd>
            </div>
          ))}
        </dl>
      </section>
    </>
  );
}
