import {
  keepsEveryRow,
  redactHealthRow,
  redactSharedHealthRow,
  sharingMayDropRows,
} from '@shared/health/health-redaction';
import { healthErasureTimestamp, subjectOf } from '@shared/health/health-scopes';
import { requiresHealthPolicy } from '@shared/health/health-tables';
import { type ConsentEpochs, epochOf, type HealthScope } from '@shared/sdk/health-consent';
import { instantOf } from '../store/instants';
import type { MirrorRow } from '../store/rows';
import { type HealthState, perState } from './health-state';
import { deniedScopes, scopeOfKey, versionsBySubject } from './sharing';

/** The consent state under which a reader loaded its rows, which it may return much later. */
export interface ReadSnapshot {
  readonly epochs: ConsentEpochs;
  readonly sharing: Readonly<Record<string, number>>;
}

/** Applies each scope to what the ones before have left. */
function redactUnder(
  row: MirrorRow,
  scopes: readonly HealthScope[],
  redact: (row: MirrorRow, scope: HealthScope) => MirrorRow | null,
): MirrorRow | null {
  let left: MirrorRow | null = row;
  for (const scope of scopes) {
    left = redact(left, scope);
    if (!left) return null;
  }
  return left;
}

const pausedScopes = perState(({ blocked, withdrawals }) => [
  ...blocked,
  ...withdrawals.map(({ scope }) => scope),
]);

const cutoffInstants = perState(({ cutoffs }) =>
  Object.entries(cutoffs).map(([scope, cutoff]) => [scope, instantOf(cutoff)] as const),
);

/** Scopes of which data from that time is erased, whatever consent was given since. */
function erasedScopes(state: HealthState, time: unknown): HealthScope[] {
  const instant = instantOf(time);
  return cutoffInstants(state).flatMap(([scope, cutoff]) => (instant > cutoff ? [] : [scope]));
}

/** The readable part of a row; null when it must not be read at all. */
export function admitHealthRow(
  state: HealthState,
  table: string,
  row: MirrorRow,
  actor: string,
): MirrorRow | null {
  if (!requiresHealthPolicy(table) || row.deleted_at) return row;
  const subject = subjectOf(table, row);
  if (subject !== actor) {
    const denied = deniedScopes(state).get(subject);
    if (!denied) return row;
    return redactUnder(row, denied, (left, scope) => redactSharedHealthRow(table, left, scope));
  }
  const paused = pausedScopes(state);
  const erased = erasedScopes(state, healthErasureTimestamp(table, row));
  return redactUnder(row, [...paused, ...erased], (left, scope) =>
    redactHealthRow(table, left, actor, scope),
  );
}

/** True while no rule can take anything from any row, so that SQL may count and page. */
export const leavesEveryRow = perState(
  (state) =>
    !state.processing &&
    state.blocked.length === 0 &&
    state.withdrawals.length === 0 &&
    Object.values(state.epochs).every((epoch) => epoch === 0) &&
    Object.keys(state.cutoffs).length === 0 &&
    state.sharingDenied.length === 0 &&
    state.deniedMedia.length === 0 &&
    Object.values(state.sharingMedia).every((references) => references.length === 0),
);

/** The people whose rows `admitHealthRow` may drop; all other rows are kept. */
export function subjectsLosingRows(state: HealthState, table: string, actor: string): string[] {
  if (!requiresHealthPolicy(table) || keepsEveryRow(table)) return [];
  const clients = [...deniedScopes(state)]
    .filter(([, scopes]) => scopes.some((scope) => sharingMayDropRows(table, scope)))
    .map(([subject]) => subject);
  const restrictsOwn = pausedScopes(state).length > 0 || cutoffInstants(state).length > 0;
  return restrictsOwn ? [actor, ...clients] : clients;
}

/** Fields that no rule changes on a row that stays: who it is about, what it measures, when. */
const admissionInvariantFields: ReadonlySet<string> = new Set([
  'id',
  'user_id',
  'company_id',
  'client_contract_id',
  'workout_id',
  'workout_session_id',
  'workout_session_exercise_id',
  'metric_key',
  'source_type',
  'status',
  'measured_at',
  'created_at',
  'created_by',
  'updated_at',
  'deleted_at',
]);

export const keepsFields = (table: string, fields: readonly string[]) =>
  requiresHealthPolicy(table) &&
  fields.length > 0 &&
  fields.every((field) => admissionInvariantFields.has(field));

/** Rechecks rows that were read under an older state; a withheld one leaves a tombstone. */
export function refilterRows(
  state: HealthState,
  actor: string,
  table: string,
  rows: readonly MirrorRow[],
  captured: ReadSnapshot,
): MirrorRow[] {
  const moved = Object.keys(state.epochs).filter(
    (scope) => epochOf(state.epochs, scope) !== epochOf(captured.epochs, scope),
  );
  const now = new Date().toISOString();
  return rows.map((row) => {
    const own = redactUnder(row, moved, (left, scope) =>
      redactHealthRow(table, left, actor, scope),
    );
    const subject = subjectOf(table, row);
    const keys = subject === actor ? undefined : versionsBySubject(state).get(subject);
    const resharing = (keys ?? []).filter(
      (key) => state.sharingVersions[key] !== (captured.sharing[key] ?? 0),
    );
    const left =
      own &&
      redactUnder(own, resharing.map(scopeOfKey), (shared, scope) =>
        redactSharedHealthRow(table, shared, scope),
      );
    return left ?? { id: row.id, deleted_at: now, updated_at: now };
  });
}
