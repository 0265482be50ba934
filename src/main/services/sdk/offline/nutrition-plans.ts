import { textOrNull } from '@shared/core/guards';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { changesOfOthers, withPastKept } from '@shared/nutrition/plan-writes';
import { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { MirrorRow } from '../../persistence/sdk-storage';
import type { ChangeQueue } from './change-queue';
import { basisOf } from './document-edits';
import type { PendingChange } from './pending-change';
import { clientOfContract } from './row-defaults';
import { stampAfter } from './stamps';
import type { AfterCommit, TableCore } from './table-core';

/** `before` is null for a new row. */
export interface RowEdit {
  readonly before: MirrorRow | null;
  readonly change: MirrorRow;
}

/** What the user's edits of nutrition plans bring with them. Does nothing in other tables. */
export class NutritionPlanEdits {
  constructor(
    private readonly core: TableCore,
    private readonly queue: ChangeQueue,
  ) {}

  /** The change with what keeps the client's past days as they were. */
  complete({ before, change }: RowEdit): MirrorRow {
    if (this.core.table !== 'nutrition_plans') return change;
    return withPastKept(before, change, this.clientToday({ ...before, ...change }));
  }

  /**
   * A contract has one active plan: whichever was activated last, or the one before if that is called
   * off.
   */
  replaceOthers({ before, change }: RowEdit, cause: PendingChange, after: AfterCommit): void {
    const { store, table } = this.core;
    const plan = { ...before, ...change };
    const { client_contract_id: contract, company_id: company } = plan;
    const columns = ['is_active', 'start_date', 'deleted_at'];
    const mayReplace = columns.some((column) => column in change);
    if (table !== 'nutrition_plans' || !mayReplace || plan.is_template || !contract) return;
    const today = this.clientToday(plan);
    const plans = new MirrorReader(store).rows(table, {
      where: {
        client_contract_id: textOrNull(contract),
        company_id: textOrNull(company),
        is_template: { not: true },
      },
    });
    for (const [{ id }, fields] of changesOfOthers(plans, cause.id, before, change, today)) {
      // As stored: what consent withholds from the reader must not be lost with it.
      const other = store.getRawRowById(table, id);
      if (!other) continue;
      const updated_at = stampAfter(cause.timestamp, other.updated_at);
      const data = { ...fields, updated_at };
      store.storeRows(table, [{ ...other, ...data }]);
      this.queue.queueChange(
        {
          id,
          table,
          operation: 'update',
          timestamp: updated_at,
          retryCount: 0,
          data,
          ...basisOf(table, other, fields),
        },
        after,
      );
      this.core.rowChanged(after, id);
    }
  }

  private clientToday({ user_id, client_contract_id }: MirrorRow): string {
    const { deps, store } = this.core;
    const read = (table: string, id: string) => store.getRowById(table, id);
    const client = textOrNull(user_id) ?? clientOfContract(client_contract_id, read);
    const profile = client ? read('profiles', client) : null;
    return todayInZone(resolveClientZone(profile?.timezone).timezone, deps.serverNow());
  }
}
