import type { UnknownRecord } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import type { Row } from '../tables/stored-table';

/**
 * The rows that a route has written to mirrored tables, included in its response. A client has to
 * cope without them, so a test may leave out some tables or the whole member.
 */
export class SyncRows {
  leaveOut: 'all' | ReadonlySet<string> = new Set();

  of(rows: { readonly [T in TableName]?: readonly Row[] }): UnknownRecord {
    const { leaveOut } = this;
    if (leaveOut === 'all') return {};
    const included = Object.entries(rows).filter(([table]) => !leaveOut.has(table));
    return { sync_rows: Object.fromEntries(included) };
  }
}
