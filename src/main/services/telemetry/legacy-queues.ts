/** Moves what earlier releases queued elsewhere. Ids come from the data, so a rerun is harmless. */
import { isText } from '@shared/core/guards';
import type { StaffTimeEvent } from '@shared/usage/staff-time';
import { logger } from '../../logger';
import { writeFileAtomically } from '../atomic-file';
import type { StoreDatabase } from '../persistence/store/connection';
import { hasTable } from '../persistence/store/layout';
import { appOpenedEvent, readAppOpenState } from './app-open';
import type { SqliteEventOutboxStore } from './outbox/store';

const OLD_TABLE = '_screen_time_queue';

interface Migration {
  readonly db: StoreDatabase | null;
  readonly store: SqliteEventOutboxStore;
  readonly appOpenStatePath: string;
  readonly now?: number;
}

type OldSpan = StaffTimeEvent & { readonly id: string; readonly queued_at: number };

/**
 * Turns a throw into a logged warning and `undefined`, so that a failure in one migration does not
 * stop the other or reach the caller.
 */
function attempt<T>(work: () => T, failure: string): T | undefined {
  try {
    return work();
  } catch (error) {
    logger.warn(`[event-outbox] ${failure}`, error);
    return undefined;
  }
}

/**
 * Copies first and drops the old table only once its rows are in the outbox. If the drop fails,
 * the next run inserts the same ids again, which replaces rows still queued instead of doubling
 * them.
 */
function moveScreenTime({ db, store }: Migration): number {
  if (!db || !hasTable(db, OLD_TABLE)) return 0;
  const sql = `SELECT id, queued_at, feature_area, client_id, started_at, duration_seconds
    FROM ${OLD_TABLE} ORDER BY queued_at`;
  const rows = attempt(
    () => db.prepare<[], OldSpan>(sql).all(),
    'could not read the old screen-time queue; leaving it in place',
  );
  if (!rows) return 0;
  // `id` and `queued_at` become columns of the outbox, so the payload holds only the remaining
  // span columns.
  const written = store.insert(
    rows.map(({ id, queued_at: queuedAt, ...span }) => ({
      id,
      kind: 'staff_time',
      payload: JSON.stringify(span),
      queuedAt,
    })),
  );
  // The insert is one transaction, so a lower count means that nothing was written and the old
  // table is still the only copy. An empty old table passes (0 < 0 is false) and is dropped.
  if (written < rows.length) return 0;
  attempt(
    () => db.exec(`DROP TABLE ${OLD_TABLE}`),
    'old screen-time queue drained but not dropped',
  );
  return rows.length;
}

function moveOpenings({ store, appOpenStatePath, now = Date.now() }: Migration): number {
  const { pending, installationId, lastRecordedAt = null } = readAppOpenState(appOpenStatePath);
  // The rewrite below leaves `pending` out, so a file that has been moved stops here on the next
  // run.
  if (pending === undefined) return 0;
  const openings = Array.isArray(pending) ? pending.filter(isText) : [];
  // The position keeps two openings with the same timestamp apart; under equal ids the second
  // would replace the first. An unparsable time is queued as of `now`.
  const rows = isText(installationId)
    ? openings.map((at, position) => ({
        id: `legacy-app-open-${installationId}-${at}-${position}`,
        kind: 'app_opened',
        payload: JSON.stringify(appOpenedEvent(at, installationId)),
        queuedAt: Date.parse(at) || now,
      }))
    : [];
  // With no rows to move, 0 < 0 is false, so the buffer is still cleared.
  if (store.insert(rows) < rows.length) return 0;
  attempt(
    () => writeFileAtomically(appOpenStatePath, JSON.stringify({ installationId, lastRecordedAt })),
    'old app-open buffer drained but not cleared',
  );
  return rows.length;
}

export function migrateLegacyEventQueues(input: Migration) {
  const staffTime =
    attempt(() => moveScreenTime(input), 'screen-time migration failed; the old queue stays put') ??
    0;
  const appOpened =
    attempt(() => moveOpenings(input), 'app-open migration failed; the old buffer stays put') ?? 0;
  if (staffTime + appOpened > 0) {
    logger.info(
      `[event-outbox] migrated ${staffTime} screen-time spans and ${appOpened} app openings into the outbox`,
    );
  }
  return { staffTime, appOpened };
}
