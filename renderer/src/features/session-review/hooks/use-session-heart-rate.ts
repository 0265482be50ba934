/*
 * Reads a session's pulse over a time axis, and the single reading at one instant, as cached IPC
 * queries. Both build their arguments in `pulseArgs` and share the options in `ONCE`. Neither runs
 * before the client and the session are known, and the second also waits for an instant.
 */
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';

/**
 * The axis is part of both query keys, so a different range is a different query.
 */
export interface PulseAxis {
  readonly fromMs: number;
  readonly toMs: number;
}

/** A pulse comes from the server: kept once read, and refetched on focus only after a failure. */
const ONCE = {
  staleTime: Number.POSITIVE_INFINITY,
  refetchOnWindowFocus: true,
  meta: { background: true },
};

/**
 * The empty strings only fill the types, since the queries are disabled while an id is missing.
 * Viewer and company are read from the store when the request is made, without subscribing the
 * component.
 */
function pulseArgs(clientUserId: Id, sessionId: Id, axis: PulseAxis) {
  const { userId: viewerUserId, companyId } = useAuthStore.getState();
  return {
    clientUserId: clientUserId ?? '',
    sessionId: sessionId ?? '',
    ...axis,
    viewerUserId,
    companyId,
  };
}

export function useSessionHeartRate(
  clientUserId: Id,
  sessionId: Id,
  axis: PulseAxis,
  enabled = true,
) {
  const { data, error } = useIpcQuery(
    queryKeys.clientActivity.sessionHeartRate(clientUserId, sessionId, axis),
    () => ipc.clientActivity.sessionHeartRate(pulseArgs(clientUserId, sessionId, axis)),
    { ...ONCE, enabled: enabled && Boolean(clientUserId && sessionId) },
  );
  return { track: data, error };
}

/** The exact reading at an instant; the curve may be a reduced view. */
export const useSessionHeartRatePoint = (
  clientUserId: Id,
  sessionId: Id,
  axis: PulseAxis,
  atMs: number | null,
) =>
  useIpcQuery(
    queryKeys.clientActivity.sessionHeartRatePoint(clientUserId, sessionId, axis, atMs),
    () =>
      ipc.clientActivity.sessionHeartRatePoint(pulseArgs(clientUserId, sessionId, axis), atMs ?? 0),
    { ...ONCE, enabled: atMs !== null && Boolean(clientUserId && sessionId) },
  );
