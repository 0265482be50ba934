import type { CsvExport, CsvExportFilters, CsvExportKind } from '@shared/bridge/members/contracts';
import { mainSdkService } from '../sdk/main-sdk-service';
import { API_BASE_URL } from '../server-address';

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
  const token = mainSdkService.getAuthToken();
  if (!token) throw new Error('Not authenticated');
  const query = new URLSearchParams(
    FILTERS.flatMap((name) => (filters[name] ? [[name, String(filters[name])]] : [])),
  );
  const response = await fetch(`${API_BASE_URL}${ROUTES[kind]}${query.size ? `?${query}` : ''}`, {
    headers: { Authorization: `Bearer ${token}` },
  });
  if (!response.ok)
    throw new Error(`API ${response.status}: ${await response.text().catch(() => '')}`);
  return { filename: `${kind}.csv`, csv: await response.text() };
}
