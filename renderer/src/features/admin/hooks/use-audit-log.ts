import type { TableRow } from '@shared/sdk/table-row';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { skipToken, useQuery } from '@/lib/query/view-query';
import type { Id } from './company-rows';

export type AuditRow = TableRow<'audit_log'>;

export interface AuditLogOptions {
  readonly companyId: Id;
  /** The size of a page. */
  readonly limit?: number;
}

const REREAD_MS = 30_000;

/** Rows that arrive meanwhile push others onto the next page, so a row may be met twice. */
async function readAuditLog(
  { companyId, limit = 500 }: AuditLogOptions,
  signal: AbortSignal,
  onFirstPage: (rows: readonly AuditRow[]) => void,
): Promise<AuditRow[]> {
  const rows = new Map<string, AuditRow>();
  const filters = [
    { field: 'company_id', type: 'text', op: 'eq', value: companyId ?? '' },
  ] as const;
  for (let offset = 0; ; offset += limit) {
    signal.throwIfAborted();
    const query = { filters, orderBy: 'changed_at', orderDir: 'DESC', offset, limit } as const;
    const { items, total } = unwrap(await ipc.entity('auditLog').getPageAdvanced(query));
    if (offset === 0) onFirstPage(items);
    for (const row of items) rows.set(row.id, row);
    if (items.length === 0 || offset + items.length >= total) return [...rows.values()];
  }
}

/** The company's whole log, newest first. No change of it is announced, so it is polled. */
export const useAuditLog = (options: AuditLogOptions) =>
  useQuery({
    queryKey: queryKeys.audit.log(options),
    queryFn: ({ signal, client }) =>
      readAuditLog(options, signal, (rows) =>
        client.setQueryData(queryKeys.audit.newest(options), rows),
      ),
    enabled: Boolean(options.companyId),
    refetchInterval: REREAD_MS,
    refetchOnWindowFocus: true,
    // Comparing tens of thousands of rows deeply costs more than drawing one page of them again.
    structuralSharing: false,
    meta: { background: true },
  });

/** The first page of a running `useAuditLog`, to show while a long log is still being read. */
export const useNewestAuditRows = (options: AuditLogOptions) =>
  useQuery<readonly AuditRow[]>({ queryKey: queryKeys.audit.newest(options), queryFn: skipToken })
    .data;
