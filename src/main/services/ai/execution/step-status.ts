/*
 * Judges how far the steps of an executed proposal have got, by what the local queues and the
 * server's rows say about each. A step ends as completed, sync_pending or failed, and the proposal
 * takes the worst of these. Schedule changes and messages have checks of their own, and the other
 * steps go through the queues first and the server's rows second. That order matters, because a
 * row can't tell the outcome of a change that is still queued.
 */
import type { AiChangeStep, AiProposal } from '@shared/ai/records';
import type { UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { sdkStorage } from '../../persistence/sdk-storage';
import { storedOutbox } from '../../sdk/offline/queues/stored-outbox';
import { unsentLedger } from '../../sdk/offline/queues/unsent-ledger';
import { dayOverridesService } from '../../training/day-overrides/day-overrides-service';
import type { StepStatus } from '../ai-deps';
import { key, rowVersion } from '../digests';
import type { AiReadSession } from '../reads/read-session';
import { matchesRow } from '../server-fields';
import { stepsToWrite } from './execute-steps';
import { writtenRow } from './written-row';

async function scheduleStatus(step: AiChangeStep, reads: AiReadSession): Promise<StepStatus> {
  const { id } = writtenRow(step);
  if (dayOverridesService.getPending().some((op) => op.id === id)) return 'sync_pending';
  const { rows } = await reads.table('day_overrides');
  // A reset has worked when its override is gone, so a row that is left after the queue let go of
  // it means failure.
  if (step.values.action === 'reset')
    return rows.some((each) => each.id === id) ? 'failed' : 'completed';
  const { contract_id, feature, date, action, override_payload = null, note = null } = step.values;
  // Found by contract, feature and day instead of by id, so an override of the same day counts
  // whatever id it has.
  const row = rows.find(
    (each) =>
      each.client_contract_id === contract_id &&
      each.feature === feature &&
      dateOnly(each.override_date) === date,
  );
  if (!row) return 'sync_pending';
  const written = { mode: action, payload: override_payload, note };
  return matchesRow('day_overrides', written, row) ? 'completed' : 'failed';
}

function messageStatus({ id }: AiChangeStep): StepStatus {
  // A message that the mirror doesn't hold has no status and counts as completed.
  const status = mirrorReader.get('chat_messages', id)?.status;
  if (status === 'failed') return 'failed';
  return status === 'sending' ? 'sync_pending' : 'completed';
}

/**
 * The create itself arrived, but the plan it wrote as unarchived is archived now.
 */
const isOverriddenPlan = ({ table, operation, values }: AiChangeStep, row: UnknownRecord) =>
  table === 'workout_plans' &&
  operation === 'create' &&
  values.archived_at === null &&
  Boolean(row.archived_at);

async function stepStatus(step: AiChangeStep, reads: AiReadSession): Promise<StepStatus> {
  const { table, operation, values } = step;
  if (table === 'schedule_change') return scheduleStatus(step, reads);
  if (table === 'message') return messageStatus(step);
  // The others were sent straight to the server.
  if (operation === 'special') return 'completed';

  const { id } = writtenRow(step);
  if (unsentLedger.get(table, id)) return 'failed';
  if (storedOutbox.isPending(table, id)) return 'sync_pending';
  const { rows } = await reads.table(table, true);
  // What the client withholds has arrived all the same.
  const row = rows.find((each) => key(each) === id) ?? sdkStorage.getRawRowById(table, id);
  // This holds for a deletion, too: a missing row doesn't prove it, only deleted_at does.
  if (!row) return 'sync_pending';
  if (operation === 'delete') return row.deleted_at ? 'completed' : 'sync_pending';
  if (isOverriddenPlan(step, row)) return 'failed';
  // It arrived, even if somebody has edited or deleted the row since.
  const hasArrived = operation === 'create' || rowVersion(row) !== step.expectedVersion;
  // An update expected at version 3 is pending only while the row is still at 3 and its values
  // differ.
  return hasArrived || matchesRow(table, values, row) ? 'completed' : 'sync_pending';
}

/** What the server has made of a proposal whose steps were all executed. */
export async function proposalStatus(
  proposal: AiProposal,
  reads: AiReadSession,
): Promise<StepStatus> {
  const written = stepsToWrite(proposal.steps);
  const statuses = await Promise.all(written.map((step) => stepStatus(step, reads)));
  // One failed step outweighs all others, and without any steps the result is completed.
  if (statuses.includes('failed')) return 'failed';
  return statuses.includes('sync_pending') ? 'sync_pending' : 'completed';
}
