import { groupBy } from '@shared/core/group-by';
import { hasStaffRole } from '@shared/sdk/staff-roles';

import type { Accounts } from '../people/accounts';
import { type Commit, definitionOf } from '../tables/database';
import type { RowAccess } from '../tables/row-access';
import type { Broker } from './broker';

interface Hint {
  readonly t: string;
  readonly op: string;
  readonly did?: string;
}

/** One hint for each table, but each deletion that leaves no tombstone needs its own hint. */
function hintsFor(commits: readonly Commit[]): readonly Hint[] {
  return [...groupBy(commits, ({ table }) => table).values()].flatMap((changes) => {
    const removed = changes.filter(
      ({ table, operation }) =>
        operation === 'deleted' && definitionOf(table).softDelete === false && changes.length > 1,
    );
    const [first, ...others] = changes;
    if (!first) return [];
    const burst = others.length > 0 ? [{ t: first.table, op: 'batch_sync' }] : [hintFor(first)];
    return [...removed.map(hintFor), ...burst];
  });
}

const hintFor = ({ table, operation, key }: Commit): Hint => ({
  t: table,
  op: operation,
  ...(operation === 'deleted' && { did: key }),
});

/** Tells the staff of a company which of its tables have changed. */
export class Hints {
  /** A test may write as another device would whose hint never arrives. */
  muted = false;

  constructor(
    private readonly accounts: Accounts,
    private readonly access: RowAccess,
    private readonly broker: Broker,
  ) {}

  announce(commits: readonly Commit[]): void {
    if (this.muted) return;
    const byOwner = groupBy(commits, ({ table, row }) => this.access.ownerOf(table, row));
    for (const [owner, changes] of byOwner) this.#send(owner, hintsFor(changes));
    for (const { table, operation, row, key } of commits) {
      if (table !== 'notifications' || operation !== 'created') continue;
      this.broker.publish(String(row.recipient_id), 'notifications', { notification_id: key });
    }
  }

  /** Rows that have not changed, but that this user may read only now. */
  announceTo(userId: string, tables: readonly string[]): void {
    if (this.muted) return;
    for (const t of tables) this.broker.publish(userId, 'sync-hints', { t, op: 'batch_sync' });
  }

  /** To the staff of the company; what has no owner concerns every company. */
  #send(owner: string | null, hints: readonly Hint[]): void {
    for (const { userId, companyId, roles } of this.accounts.all) {
      if (!hasStaffRole(roles) || (owner !== null && owner !== companyId)) continue;
      for (const hint of hints) this.broker.publish(userId, 'sync-hints', hint);
    }
  }
}
