/*
 * Handles `POST /api/v1/sync/batch`: it reads the consent epochs and the mutations from the
 * request, settles the mutations in order within one `together`, and sums up the results in one
 * reply. A mutation that is refused or fails becomes an entry among the failures, and the rest go
 * on. Outcomes are kept per user, so a mutation sent again gets its earlier answer without a
 * second write.
 */
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import { isTableName } from '@shared/sdk/schema/tables';
import { json, type Reply } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { RouteFamily, ServerParts } from '../route-family';
import { readEpochs } from './health-epochs';
import { type Mutation, MutationRefusal, readMutations } from './mutation';
import type { Outcome } from './outcomes';

interface Result {
  readonly id: string;
  /** Null for a mutation that the response omits. */
  readonly outcome: Outcome | 'lost' | null;
}

export const routes: RouteFamily = (parts) => {
  const pushes = new Pushes(parts);
  return [route('POST /api/v1/sync/batch', (call) => pushes.batch(call))];
};

/** Applies each mutation of a batch by itself and reports what became of it. */
class Pushes {
  constructor(private readonly parts: ServerParts) {}

  batch({ request, caller }: Call): Reply {
    const epochs = readEpochs(request.header('X-Health-Consent-Epochs'));
    const mutations = readMutations(request.json());
    // Listeners hear of the batch once, after the last mutation. `together` undoes nothing, so
    // what was applied stays applied when a later mutation is refused.
    const results = this.parts.database.together(() =>
      mutations.map((mutation) => this.#settle(caller, mutation, epochs)),
    );
    return json(this.#answer(caller, results));
  }

  #settle(caller: Caller, mutation: Mutation, entered: ConsentEpochs): Result {
    const { mutations: interferences, outcomes, writer } = this.parts;
    const { id } = mutation;
    // Without this, one throw would leave `map` and the remaining mutations would never be tried.
    // An unexpected error is logged here, and the client gets only `unknown_error`.
    const refusable = (work: () => Outcome): Outcome => {
      try {
        return work();
      } catch (failure) {
        if (failure instanceof MutationRefusal) return { refused: failure.error };
        console.error(`[Demo] Mutation of ${mutation.table} failed:`, failure);
        return { refused: { code: 'unknown_error', message: 'Internal error' } };
      }
    };
    // Taken before any recall or write, so a lost or unnamed mutation is neither applied nor kept.
    const interference = interferences.take(mutation);
    if (interference === 'lost') return { id, outcome: 'lost' };
    if (interference === 'unnamed') return { id, outcome: null };

    let replayed = false;
    const outcome = refusable(() => {
      // A known outcome wins over a refusal set for this mutation, and skips the consent check and
      // the write.
      const known = outcomes.recall(caller.userId, mutation);
      replayed = known !== null;
      if (known) return known;
      if (interference) return { refused: interference };
      this.#assertConsent(caller, mutation, entered);
      return writer.apply(caller, mutation);
    });
    const mismatch = 'refused' in outcome && outcome.refused.code === 'idempotency_mismatch';
    // A replay is kept already, and a mismatch must not replace the outcome of the mutation that
    // used the `id` first.
    if (!replayed && !mismatch) outcomes.keep(caller.userId, mutation, outcome);
    return { id, outcome };
  }

  /** An edit names only what it changes; the stored row shows what kind of data it touches. */
  #assertConsent({ userId }: Caller, mutation: Mutation, entered: ConsentEpochs): void {
    const { table, operation, payload } = mutation;
    if (operation === 'delete' || !isTableName(table)) return;
    const { database, epochs } = this.parts;
    epochs.check(userId, table, { ...database.get(table, payload.id), ...payload }, entered);
  }

  #answer(caller: Caller, results: readonly Result[]) {
    const successes: { id: string }[] = [];
    const failures: { id: string; error: unknown }[] = [];
    const rows: unknown[] = [];
    const count = { create: 0, update: 0, delete: 0 };
    for (const { id, outcome } of results) {
      if (outcome === null) continue;
      if (outcome === 'lost') {
        // Reported as a success, yet it adds neither a row nor an operation.
        successes.push({ id });
      } else if ('refused' in outcome) {
        failures.push({ id, error: outcome.refused });
      } else {
        successes.push({ id });
        count[outcome.applied] += 1;
        rows.push(...this.parts.pulls.present(outcome.table, caller, [outcome.row]));
      }
    }
    // One mutation applied, one refused and one omitted give total 3, succeeded 1, failed 1,
    // skipped 1 and `success` false. `data` is a bare row for one, an array for several and null
    // for none.
    return {
      success: failures.length === 0,
      data: rows.length > 1 ? rows : (rows[0] ?? null),
      successes,
      failures,
      summary: {
        total: results.length,
        succeeded: successes.length,
        failed: failures.length,
        skipped: results.length - successes.length - failures.length,
      },
      operations: { inserts: count.create, updates: count.update, deletes: count.delete },
      results: [],
    };
  }
}
