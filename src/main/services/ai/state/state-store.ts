import type { AiClientContext, AiState } from '@shared/ai/records';
import { asRecord } from '@shared/core/guards';
import { healthErasureState } from '../../persistence/health/erasure-state';
import { sdkStorage } from '../../persistence/sdk-storage';
import { rowVersion } from '../digests';
import { signedInIdentity } from '../identity';
import { EMPTY_STATE, migrated } from './transitions';

const TABLE = '_ai_state';

function rowId(): string {
  const { brand, actorId, companyId } = signedInIdentity();
  return [brand, actorId, companyId].join(':');
}

/** Changes with every health consent of the trainer and with whatever the client shares. */
export function policyVersion({ identity, clientId }: AiClientContext): string {
  const { epochs, sharing } = healthErasureState.readSnapshot(identity.actorId);
  const ofClient = Object.entries(sharing).filter(([name]) => name.startsWith(`${clientId}/`));
  return rowVersion({ epochs, sharing: Object.fromEntries(ofClient) });
}

export function saveState(state: AiState): void {
  const updated_at = new Date().toISOString();
  sdkStorage.storeRows(TABLE, [{ id: rowId(), state, updated_at, deleted_at: null }]);
}

/** Never cached, so that a withdrawn consent takes effect at the next query. */
export function loadState(): AiState {
  const row = sdkStorage.getRowById(TABLE, rowId());
  // Only `saveState` writes this row.
  const stored: AiState = { ...EMPTY_STATE, ...asRecord(row?.state) };
  const state = migrated(stored, ({ context }) => policyVersion(context));
  if (state !== stored) saveState(state);
  return state;
}
