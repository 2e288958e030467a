import { createStore } from '../../ui/create-store';

interface ReportsState {
  /** The line over the dashboard. */
  message: { text: string; failed: boolean } | null;
}

/** What the page of reports holds, for as long as the application runs. */
export const reportsStore = createStore<ReportsState>(() => ({ message: null }));

/** Says something over the dashboard; the page covers the status line. */
export function sayInReports(text: string, failed = false): void {
  reportsStore.setState({ message: text === '' ? null : { text, failed } });
}
