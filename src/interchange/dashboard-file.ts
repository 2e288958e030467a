import { isRecord } from '../basics/shapes';
import type { Dashboard } from '../core/reports/dashboard/dashboard';
import { readDashboard } from '../core/reports/dashboard/read-dashboard';

/** A dashboard as a file for a colleague. Its id means nothing there. */
export function dashboardFileText({ id: _, ...dashboard }: Dashboard): string {
  return JSON.stringify({ vantrelDashboard: 1, ...dashboard }, null, 2);
}

/** The dashboard of such a file, still without an id of its own; fails with a sentence when it is another file. */
export function readDashboardFile(text: string): Dashboard {
  const dashboard = readDashboard(fieldsOfFile(text));
  if (!dashboard) throw new Error('Not a Vantrel dashboard file.');
  return dashboard;
}

/** A file name of some words, with "_" for whatever a file system or a mail programme might not take. */
export function reportFileName(words: string, extension: string): string {
  return `${words.replace(/[^\w.-]+/g, '_')}${extension}`;
}

function fieldsOfFile(text: string): unknown {
  try {
    const json: unknown = JSON.parse(text);
    if (!isRecord(json)) return undefined;
    const { vantrelDashboard: _, ...dashboard } = json;
    return { ...dashboard, id: '' };
  } catch {
    return undefined;
  }
}
