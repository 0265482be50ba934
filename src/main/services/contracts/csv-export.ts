/*
 * Downloads one of the server's CSV tables and returns its text with a file name made from the
 * kind. The filters become the query, the session's token goes into the header, and a failed or
 * unfitting response throws.
 */
import type { CsvExport, CsvExportFilters, CsvExportKind } from '@shared/bridge/members/contracts';
import { mainSdkService } from '../sdk/main-sdk-service';
import { callServer } from '../sdk/server-call';
import { SyncHttpError } from '../sdk/sync-http-error';
import { API_BASE_URL } from '../server-address';

/**
 * The type demands a route for each kind, so a new kind doesn't compile without one.
 */
const ROUTES: Readonly<Record<CsvExportKind, string>> = {
  'goals-by-manager': '/api/v1/analytics/staff/goals/by-manager.csv',
  'goals-by-trainer': '/api/v1/analytics/staff/goals/by-trainer.csv',
  'completion-events': '/api/v1/analytics/staff/goals/completion-events.csv',
  'contract-renewals': '/api/v1/analytics/staff/contracts/renewals.csv',
};

const FILTERS = [
  'all_time',
  'from',
  'to',
  'category',
  'manager_id',
  'trainer_id',
  'client_id',
] as const;

/** Downloads a table that the server renders. */
export async function fetchCsvExport(
  kind: CsvExportKind,
  filters: CsvExportFilters = {},
): Promise<CsvExport> {
  // Filters that are empty, false or missing are left out: { all_time: false, from: '2026-01-01' }
  // gives only `from`.
  const query = new URLSearchParams(
    FILTERS.flatMap((name) => (filters[name] ? [[name, String(filters[name])]] : [])),
  );
  const url = `${API_BASE_URL}${ROUTES[kind]}${query.size ? `?${query}` : ''}`;
  // The token is read inside, so each run of the download uses the current one.
  const download = async () => {
    const token = mainSdkService.getAuthToken();
    if (!token) throw new Error('Not authenticated');
    const response = await callServer(url, { headers: { Authorization: `Bearer ${token}` } });
    const text = await response.text();
    if (!response.ok) throw new SyncHttpError(`API ${response.status}: ${text}`, response.status);
    // The sign-in page of a guest network comes with status 200, and would pass for an empty table.
    if (text.trimStart().startsWith('<')) throw new Error("The server's response is not CSV");
    return text;
  };
  const csv = await mainSdkService.withAuthRetry('CSV export', download);
  return { filename: `${kind}.csv`, csv };
}
