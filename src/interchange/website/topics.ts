import type { Time } from '../../basics/time';

/** The pages that a site can have beside its overview, in order: file, heading and tab. */
export const webSiteTopics = [
  { id: 'activities', heading: 'Activities by WBS', tab: 'Activities' },
  { id: 'gantt', heading: 'Gantt chart', tab: 'Gantt' },
  { id: 'resources', heading: 'Resources and assignments', tab: 'Resources' },
  { id: 'documents', heading: 'Work products and documents', tab: 'Work products and documents' },
  { id: 'issues', heading: 'Issues', tab: 'Issues' },
  { id: 'risks', heading: 'Risks', tab: 'Risks' },
] as const;

export type WebSiteTopic = (typeof webSiteTopics)[number]['id'];
export type WebSiteTheme = 'classic' | 'light';

export interface WebSiteOptions {
  title: string;
  /** Stands on the overview page. */
  description?: string;
  topics: readonly WebSiteTopic[];
  theme: WebSiteTheme;
  publishedBy?: string;
  /** Absent: now. */
  publishedAt?: Time;
}

/** The name of a site's folder, and with ".zip" of its archive. Letters of every script may stand in it. */
export function webSiteFolder(projectCode: string): string {
  return `${projectCode.replace(/[^\p{L}\p{M}\p{N}_.-]+/gu, '_') || 'project'}-website`;
}
