/*
 * Reads, saves and resets the dashboard cards chosen for a client. Reading uses the local mirror
 * alone. Saving and resetting go to the server first and then write the committed state into the
 * mirror, where a failure is logged but does not fail the call.
 */
import {
  type DashboardCardSlot,
  type DashboardPreset,
  sanitizeCards,
} from '@shared/clients/dashboard-cards';
import { isText, type UnknownRecord } from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';
import { z } from 'zod';
import { logger } from '../../logger';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { sdkStorage } from '../persistence/sdk-storage';
import { callEndpoint } from '../sdk/call-endpoint';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { sdkSyncService } from '../sync/sdk-sync-service';

const TABLE = 'client_dashboard_settings';
const PRESET = '/api/v2/staff/contracts/:contractId/dashboard-settings';

const savedPreset = z.object({ id: z.string(), updated_at: z.string() });

/** A client who has been with another company too may have a preset there as well. */
const livePreset = (client_id: string, company_id: string | null) =>
  mirrorReader.first(TABLE, {
    where: { client_id, anyOf: [{ company_id }, { company_id: null }] },
  });

export function readDashboardPreset(account: CapturedIdentity, clientId: string): DashboardPreset {
  const row = livePreset(clientId, account.companyId);
  // `configured` tells an absent preset from one without usable cards: both give an empty list,
  // but only the stored row gives true.
  return { cards: sanitizeCards(jsonValue(row?.cards)) ?? [], configured: row !== null };
}

export async function saveDashboardPreset(
  contractId: string,
  cards: readonly DashboardCardSlot[],
): Promise<{ readonly id: string }> {
  const response = await callEndpoint(`PUT ${PRESET}`, { params: { contractId }, body: { cards } });
  // Throws on a response without id or time, before the mirror is touched.
  const { id, updated_at } = savedPreset.parse(response);
  await mirrorPreset('save', () => {
    const stored = sdkStorage.getRawRowById(TABLE, id);
    // The stored row knows its client and company. On a first save there is none, so the contract
    // supplies both; if that is missing too, nothing is mirrored.
    const owner = isText(stored?.client_id)
      ? stored
      : mirrorReader.get('client_contracts', contractId);
    if (!owner?.client_id) return null;
    const { client_id, company_id = null } = owner;
    // The order matters: stored columns are kept, and the new values override them. The null in
    // `deleted_at` revives a preset that was reset earlier.
    return { ...stored, id, client_id, company_id, cards, updated_at, deleted_at: null };
  });
  return { id };
}

export async function resetDashboardPreset(
  account: CapturedIdentity,
  contractId: string,
): Promise<void> {
  await callEndpoint(`DELETE ${PRESET}`, { params: { contractId } });
  await mirrorPreset('reset', () => {
    // Only the contract id is at hand here, so the client has to be found through the mirrored
    // contract before the preset can be.
    const clientId = mirrorReader.get('client_contracts', contractId)?.client_id;
    const row = clientId ? livePreset(clientId, account.companyId) : null;
    const now = new Date().toISOString();
    // The row is marked as deleted rather than removed, with the same time as its update.
    return row && { ...row, updated_at: now, deleted_at: now };
  });
}

/** So that the editor's next read agrees with the server. Without a row, the next pull brings it. */
async function mirrorPreset(
  after: 'save' | 'reset',
  committedRow: () => UnknownRecord | null,
): Promise<void> {
  // The server has already accepted the change, so an error here must not make the call look
  // failed. Building the row happens inside the `try` for the same reason.
  try {
    const row = committedRow();
    if (row) await sdkSyncService.applyCommittedRows(TABLE, [row]);
  } catch (error) {
    logger.warn(`[ClientDashboardIPC] mirror write after ${after} failed:`, error);
  }
}
