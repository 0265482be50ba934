import { entityNameOf } from '@shared/sdk/entity-channels';
import type { TableRow } from '@shared/sdk/table-row';
import { copyParts } from '@shared/training/copied-plan';
import { scheduleInCopy } from '@shared/training/moved-schedule';
import { clientDay } from '@/hooks/use-client-day';
import { ipc, unwrap, type WriteSet } from '@/lib/ipc';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import type { Id } from '@/lib/query/keys/key';
import { childrenOf } from './children-of';

/**
 * Whose a new plan will be, and from which day its rules count. Until it is stored, only its contract
 * names the client.
 */
export async function planBeginning(contractId: Id, startDate: string | null | undefined) {
  const contract = unwrap(await ipc.entity('clientContracts').get(contractId ?? ''));
  const user_id = contract?.client_id ?? null;
  return { user_id, start_date: startDate || clientDay(user_id).today };
}

/** Adds what a plan consists of to the writes that create a copy of it. */
export const copyPlanParts = (
  writes: WriteSet,
  table: 'workout_plans' | 'supplement_plans',
  source: TableRow<typeof table>,
  copyId: string,
  beginning: Awaited<ReturnType<typeof planBeginning>>,
): Promise<void> =>
  copyParts(table, source.id, copyId, {
    schedule: scheduleInCopy(source, beginning, clientDay),
    read: (part, column, id) =>
      fetchAllEntityRows(entityNameOf(part), childrenOf(column, String(id))),
    create: (part, fields) => writes.create(entityNameOf(part), fields),
  });
