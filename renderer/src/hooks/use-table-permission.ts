import { useMemo } from 'react';
import { type TableRights, tableRightsFor } from '@/lib/table-rights';
import { useAuthStore } from '@/stores/auth-store';

/** What the user may do with a table's rows. What they may not do is not offered at all. */
export function useTablePermission(table: string): TableRights {
  const role = useAuthStore((state) => state.role);
  return useMemo(() => tableRightsFor(table, role), [table, role]);
}
