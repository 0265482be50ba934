import { requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep, AiProposal } from '@shared/ai/records';
import { heavyTurn } from '../../heavy-turn';
import { sdkStorage } from '../../persistence/sdk-storage';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { storedOutbox } from '../../sdk/offline/queues/stored-outbox';
import { commitTogether } from '../../sdk/offline/table-core';
import type { Authorize, Settle } from '../ai-deps';
import type { AiReadSession } from '../reads/read-session';
import { builtAnew } from './built-anew';
import { executeSpecial } from './special-steps';
import { localWriteGuard } from './write-guards';

function write({ id, table, operation, targetId, values }: AiChangeStep, guard: () => void) {
  const { writes } = mainSdkService.getOfflineRepo(table);
  // `create` is also what revives a withdrawn course assignment.
  if (!targetId || values.deleted_at === null)
    return writes.create({ ...values, id: targetId ?? id }, guard, { keepDraft: true });
  if (operation === 'delete') return writes.delete(targetId, guard);
  return writes.update(targetId, values, guard);
}

/** A plan that is switched on switches off the others by itself, and on again if the server refuses it. */
export function stepsToWrite(steps: readonly AiChangeStep[]): readonly AiChangeStep[] {
  const isSwitched = ({ table, values }: AiChangeStep, is_active: boolean) =>
    table === 'nutrition_plans' && values.is_active === is_active;
  const isReplacing = steps.some((step) => isSwitched(step, true));
  return steps.filter((step) => !isReplacing || !isSwitched(step, false));
}

/** Rows are written as a whole, with the outcome, or not at all. A special step is always alone. */
export async function executeSteps(
  proposal: AiProposal,
  authorize: Authorize,
  settle: Settle,
  reads: AiReadSession,
): Promise<void> {
  // What the trainer has just approved or typed may still be on its way to the server.
  for (const { table, targetId = '' } of proposal.steps)
    if (storedOutbox.isPending(table, targetId))
      await mainSdkService.getOfflineRepo(table).flushPendingChanges();
  const steps = await builtAnew(proposal, reads);
  await heavyTurn();
  const ctx = authorize();
  const special = steps.find(({ operation }) => operation === 'special');
  if (special) return settle(await executeSpecial(special, ctx), steps);
  commitTogether(sdkStorage, () => {
    for (const step of stepsToWrite(steps))
      requireAi(
        write(step, () => localWriteGuard(step, { ...proposal, steps })),
        'version_conflict',
        'Das Ziel fehlt lokal; synchronisiere und bereite den Vorschlag erneut vor.',
      );
    settle('sync_pending', steps);
  });
}
