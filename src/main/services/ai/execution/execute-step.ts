/*
 * Carries out one step of a proposal, and is meant to be called for the steps in their order. The
 * first step brings the checks of the whole proposal with it; later ones rely on these and repeat
 * just their own guard. A special step goes to its service, while a plain one is written through
 * its table's offline repository and reported as `sync_pending`.
 */
import { AiError, requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep, AiProposal } from '@shared/ai/records';
import { mainSdkService } from '../../sdk/main-sdk-service';
import type { Authorize, StepResult } from '../ai-deps';
import type { AiReadSession } from '../reads/read-session';
import { executeSpecial } from './special-steps';
import { assertUnchanged, isReplaced, localWriteGuard } from './write-guards';

async function write({ id, table, operation, targetId, values }: AiChangeStep, guard: () => void) {
  const repository = mainSdkService.getOfflineRepo(table);
  // `create` is also what revives a withdrawn course assignment.
  if (!targetId || values.deleted_at === null)
    return repository.create({ ...values, id: targetId ?? id }, guard, { keepDraft: true });
  if (operation === 'delete') return repository.delete(targetId, guard);
  return repository.update(targetId, values, guard);
}

export async function executeStep(
  step: AiChangeStep,
  proposal: AiProposal,
  authorize: Authorize,
  reads: AiReadSession,
): Promise<StepResult> {
  // Once only: later steps would trip over what the earlier ones wrote.
  if (step.id === proposal.steps[0]?.id) {
    await assertUnchanged(proposal, reads);
    // Stopped halfway, an exchange would leave both exercises.
    for (const each of proposal.steps) localWriteGuard(each, proposal);
  }
  // Asked for after the awaited checks, so the context dates from just before the write.
  const ctx = authorize();
  if (step.operation === 'special') return executeSpecial(step, ctx);

  if (isReplaced(step, proposal)) return 'sync_pending';
  let mayBeWritten = false;
  // The guard marks the border between two kinds of failure. An error before it has passed keeps
  // its own code; after it, the row may be stored or not, which is reported as
  // `saved_locally_not_confirmed`.
  const written = await write(step, () => {
    localWriteGuard(step, proposal);
    mayBeWritten = true;
  }).catch((error) => {
    if (!mayBeWritten) throw error;
    throw new AiError('saved_locally_not_confirmed', 'Der Ausgang des Speicherns ist unklar.');
  });
  requireAi(
    written,
    'version_conflict',
    'Das Ziel fehlt lokal; synchronisiere und bereite den Vorschlag erneut vor.',
  );
  return 'sync_pending';
}
