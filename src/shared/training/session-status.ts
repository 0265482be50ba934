type Status = string | null | undefined;

export interface SessionState {
  readonly status?: Status;
  readonly completed_at?: string | null;
}

export const TERMINAL_STATUSES = ['completed', 'abandoned', 'cancelled', 'skipped', 'failed'];
/** Such an appointment never took place, though it keeps its time and length. */
export const CALLED_OFF = ['cancelled', 'skipped'];
const SETTLED_ITEM_STATUSES = new Set(['completed', 'skipped', 'failed']);

/** No client surface writes `overall_rating`, so no screen shows it. */
export const CLIENT_SESSION_RATING_ENABLED = false;

/** Older rows say "in-progress". */
export const normalizeStatus = (status: Status): string =>
  typeof status === 'string' ? status.trim().toLowerCase().replaceAll('-', '_') : '';

/**
 * The client app syncs `status` and `completed_at` separately, so a finished session can arrive
 * still saying "in_progress". The timestamp decides, except over another terminal status.
 */
export function resolveSessionDisplayStatus(session: SessionState | null | undefined): string {
  const status = normalizeStatus(session?.status);
  if (TERMINAL_STATUSES.includes(status)) return status;
  if (session?.completed_at) return 'completed';
  return status || 'planned';
}

/** Counts a session as done wherever the screens show it as done. */
export const isSessionCompleted = (session: SessionState | null | undefined): boolean =>
  resolveSessionDisplayStatus(session) === 'completed';

export const isSessionFinished = (session: SessionState | null | undefined): boolean =>
  TERMINAL_STATUSES.includes(resolveSessionDisplayStatus(session));

/** Untouched entries and sets keep their seed status, which is stale once the session is over. */
export function resolveItemDisplayStatus(status: Status, sessionFinished: boolean): string {
  const normalized = normalizeStatus(status);
  if (!sessionFinished) return normalized || 'pending';
  return SETTLED_ITEM_STATUSES.has(normalized) ? normalized : 'not_done';
}

export interface SessionProgress {
  readonly completed: number;
  readonly total: number;
  readonly percent: number;
}

/** Counts sets, because the client app doesn't keep the status of entries up to date. */
export function sessionSetProgress(
  entries: readonly { readonly sets?: readonly { readonly status?: Status }[] | null }[],
): SessionProgress {
  const sets = entries.flatMap((entry) => entry.sets ?? []);
  const completed = sets.filter((set) => normalizeStatus(set.status) === 'completed').length;
  const total = sets.length;
  return { completed, total, percent: total === 0 ? 0 : Math.round((completed / total) * 100) };
}
