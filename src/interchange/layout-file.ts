import { freeId } from '../basics/ids';
import { type ActivityFilter, builtInFilters } from '../core/fields/filters';
import type { P6Layout } from '../core/layouts/layout';
import { completeLayout, readFilters } from '../core/layouts/read-layout';
import { classicLayout } from '../core/layouts/standard-layouts';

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
    ...apartFromBuiltInFilters({ layout: { ...layout, name: layout.name.trim() || classicLayout.name }, filters }),
    unreadableFilters: Array.isArray(file.filters) ? file.filters.length - filters.length : 0,
  };
}

/**
 * A filter that has the id of a built-in one gets another, the same at every import, so that it replaces its earlier
 * self. The layout follows it: where a file both defines a filter and applies it, it means its own.
 */
function apartFromBuiltInFilters({ layout, filters }: LayoutFile): LayoutFile {
  const used = new Set(filters.map(({ id }) => id));
  const clashing = builtInFilters.filter(({ id }) => used.has(id));
  const newIds = new Map(clashing.map(({ id }) => [id, freeId(`imported-${id}`, used)]));
  const renamed = (id: string) => newIds.get(id) ?? id;
  const custom = layout.bars.custom?.map((bar) => ({ ...bar, filter: renamed(bar.filter) }));
  return {
    layout: { ...layout, filters: layout.filters.map(renamed), bars: { ...layout.bars, ...(custom && { custom }) } },
    filters: filters.map((filter) => ({ ...filter, id: renamed(filter.id) })),
  };
}
