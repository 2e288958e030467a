import { distinctNames } from '../basics/distinct-names';
import { freeId } from '../basics/ids';
import { sameContent } from '../basics/unchanged';
import { type ActivityFilter, allFilters } from '../core/fields/filters';
import type { P6Layout } from '../core/layouts/layout';
import { completeLayout, readFilters } from '../core/layouts/read-layout';
import { classicLayout } from '../core/layouts/standard-layouts';
import { byId } from '../core/schedule/lookups';

/** A layout to be handed on, with the user's own filters, which it may apply. */
interface LayoutFile {
  layout: P6Layout;
  filters: readonly ActivityFilter[];
}

export function writeLayoutFile({ layout, filters }: LayoutFile): string {
  return JSON.stringify({ vantrelLayout: 1, layout, filters }, null, 2);
}

/** The name of a layout's file, in characters that every system takes. */
export function layoutFileName({ name }: P6Layout): string {
  const plain = name.replace(/[^\w -]/g, '');
  return `${plain.trim() === '' ? 'layout' : plain}.plf.json`;
}

/** What a file holds, whole and sound, and how many of its filters could not be read. Throws for any other file. */
export function readLayoutFile(text: string): LayoutFile & { unreadableFilters: number } {
  const file = JSON.parse(text);
  if (!Array.isArray(file?.layout?.columns)) throw new Error('not a Vantrel layout file');
  const layout = completeLayout(file.layout);
  const filters = readFilters(file.filters);
  return {
    layout: { ...layout, name: layout.name.trim() || classicLayout.name },
    filters,
    unreadableFilters: Array.isArray(file.filters) ? file.filters.length - filters.length : 0,
  };
}

/**
 * What a file adds to the filters that are there, built-in and own. Where it has another one under the same id, both stay:
 * that of the file gets a new id and a free name, the same at every import, and its layout follows it.
 */
export function besideOwnFilters({ layout, filters }: LayoutFile, own: readonly ActivityFilter[]): LayoutFile {
  const known = allFilters(own);
  const newIds = new Map<string, string>();
  for (const filter of filters) {
    const there = byId(known).get(filter.id);
    if (!there || sameContent(there, filter)) continue;
    // One that does the same may have come with this file before, and has the id that it gets again.
    const others = known.filter(({ match, rules }) => match !== filter.match || !sameContent(rules, filter.rules));
    const used = new Set([...[...filters, ...others].map(({ id }) => id), ...newIds.values()]);
    newIds.set(filter.id, freeId(`imported-${filter.id}`, used));
  }
  const renamed = (id: string) => newIds.get(id) ?? id;
  const added = filters
    .map((filter) => ({ ...filter, id: renamed(filter.id) }))
    .filter(({ id }) => !byId(known).has(id));
  const names = distinctNames([...known, ...added]);
  const clashing = new Set(newIds.values());
  const custom = layout.bars.custom?.map((bar) => ({ ...bar, filter: renamed(bar.filter) }));
  return {
    layout: { ...layout, filters: layout.filters.map(renamed), bars: { ...layout.bars, ...(custom && { custom }) } },
    filters: added.map((filter) => (clashing.has(filter.id) ? { ...filter, name: names.get(filter.id)! } : filter)),
  };
}
