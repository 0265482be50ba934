import { failureText } from '@shared/core/failure-text';
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull } from '@shared/core/numbers';
import { MINUTE_MS } from '@shared/days/civil-day';
import { toSessionSetView } from '@shared/training/session-views';
import { calculateTotalVolume } from '@shared/training/session-volume';
import { logger } from '../../../logger';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { type CapturedIdentity, captureIdentity } from '../../sdk/identity-guard';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { sdkSyncService } from '../../sync/sdk-sync-service';

/** What else was logged offline is sent within this time. */
const SENDING_MS = 2000;

const PARTS = ['workout_session_exercises', 'workout_session_sets'] as const;

const waiting = new Set<string>();

function sessionOf(table: string, id: string): string | null | undefined {
  if (table === 'workout_sessions') return id;
  // A set that was deleted leaves totals behind as well.
  const setOf = () => mirrorReader.byIds(PARTS[1], [id], { includeDeleted: true }).get(id);
  const entryId = table === PARTS[1] ? setOf()?.workout_session_exercise_id : id;
  return entryId && mirrorReader.get(PARTS[0], entryId)?.workout_session_id;
}

/**
 * Takes a session's totals anew from its sets. A trainer without a connection and the client's phone
 * each wrote that of the sets they knew, and the page that would correct it may be closed by now.
 */
export function recomputeSessionTotals(table: string, id: string, delayMs = SENDING_MS): void {
  const sessionId = sessionOf(table, id);
  if (!sessionId || waiting.has(sessionId)) return;
  waiting.add(sessionId);
  const identity = captureIdentity();
  const timer = setTimeout(() => {
    waiting.delete(sessionId);
    if (!identity.isSame()) return;
    recompute(sessionId, identity).catch((error) => {
      if (!identity.isSame()) return;
      logger.info('[Sessions] Totals are taken anew later:', failureText(error));
      recomputeSessionTotals('workout_sessions', sessionId, MINUTE_MS);
    });
  }, delayMs);
  timer.unref();
}

async function recompute(sessionId: string, identity: CapturedIdentity): Promise<void> {
  for (const table of PARTS) {
    await sdkSyncService.syncSingleTable(table);
    identity.assertSame();
  }
  const session = mirrorReader.get('workout_sessions', sessionId);
  const entries = mirrorReader.rows(PARTS[0], { where: { workout_session_id: sessionId } });
  const sets = mirrorReader.rows(PARTS[1], {
    where: { workout_session_exercise_id: { in: entries.map(({ id }) => id) } },
  });
  // A client who no longer shares them still has them.
  if (!session || sets.length === 0) return;
  const setsOf = groupBy(sets, (set) => set.workout_session_exercise_id);
  const totals = [
    ...entries.map((entry) => [PARTS[0], entry, setsOf.get(entry.id) ?? []] as const),
    ['workout_sessions', session, sets] as const,
  ];
  for (const [table, row, own] of totals) {
    const total_volume_kg = calculateTotalVolume(own.map(toSessionSetView));
    if (total_volume_kg === (finiteOrNull(row.total_volume_kg) ?? 0)) continue;
    await mainSdkService.getOfflineRepo(table).update(row.id, { total_volume_kg });
    identity.assertSame();
  }
}
