import type { IpcResponse } from '@shared/core/ipc-response';
import type { StudioScope } from '@shared/programs/studio-protocol';
import { toast } from 'sonner';
import { useAction } from '@/hooks/use-action';
import { i18n } from '@/i18n';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { studioId } from '../lib/studio-structure';
import { useStudioPending } from './use-studio-reads';

/** The write stays queued: it is neither saved nor lost, and the page shows it as waiting. */
export class StillQueued extends Error {}

/** For a save that another step follows: that one isn't queued, since it needs the saved revision. */
export function sayOnlySaved(error: unknown): never {
  if (error instanceof StillQueued) toast.info(i18n.t('programStudio.onlySaved'));
  throw error;
}

/** The writes about one template or instance. */
export function useStudioCommand(scope: StudioScope, subjectId: string) {
  const action = useAction((error) => error instanceof StillQueued || showErrorToast(error));
  // A second write would start from the same revision and be refused on replay.
  const isWaiting = useStudioPending(scope).some(({ path }) => path.includes(subjectId));

  async function send<Result>(call: (operation_id: string) => Promise<IpcResponse<Result>>) {
    const operationId = studioId();
    const reply = await call(operationId);
    if (!reply.success) {
      const queued = unwrap(await ipc.programStudio.pending(scope));
      if (queued.some(({ id }) => id === operationId)) throw new StillQueued();
    }
    return unwrap(reply);
  }
  return { ...action, isWaiting, send };
}
