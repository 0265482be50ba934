import { requireAi } from '@shared/ai/ai-error';
import { domainOf } from '@shared/ai/domain-sources';
import { wholeOf } from '@shared/sdk/generated/references';
import { type AiReadSession, type AiRecord, isInScope, rowsOf } from '../reads/read-session';

/** A row must belong to the granted contract, and so must the plan that it is part of. */
export async function assertPlanContract(record: AiRecord, reads: AiReadSession): Promise<void> {
  requireAi(isInScope(record, reads.context), 'scope_denied', 'Falscher Kundenvertrag.');
  const { table, column } = wholeOf(record.table) ?? {};
  if (!table || !column) return;
  const rows = rowsOf(await reads.dataset(domainOf(table)), table);
  const row = rows.find(({ id }) => id === record.row[column]);
  requireAi(row, 'scope_denied', 'Die Elternbindung ist nicht mehr zugänglich.');
  await assertPlanContract({ table, row }, reads);
}
