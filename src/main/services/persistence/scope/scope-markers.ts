import { textOrNull } from '@shared/core/guards';
import type { MirrorRow } from '../store/rows';

/** Its rows record which clients a staff member has lost; a deleted one restores access. */
export const SCOPE_MARKER_TABLE = 'staff_scope_revocations';

const clientOf = (marker: MirrorRow, selfId: string): string | null => {
  const client = marker.staff_user_id === selfId ? textOrNull(marker.client_id) : null;
  return client === selfId ? null : client;
};

/** The clients that this staff member has lost, each with the contracts that the markers name. */
export function openScopeMarkers(
  markers: readonly MirrorRow[],
  selfId: string,
): Map<string, Set<string>> {
  const open = new Map<string, Set<string>>();
  for (const marker of markers) {
    const client = marker.deleted_at ? null : clientOf(marker, selfId);
    if (!client) continue;
    const contracts = open.get(client) ?? new Set();
    const contract = textOrNull(marker.client_contract_id);
    if (contract) contracts.add(contract);
    open.set(client, contracts);
  }
  return open;
}

/** The clients to whom access was given back. */
export const closedScopeClients = (markers: readonly MirrorRow[], selfId: string): Set<string> =>
  new Set(
    markers
      .filter((marker) => marker.deleted_at)
      .flatMap((marker) => clientOf(marker, selfId) ?? []),
  );
