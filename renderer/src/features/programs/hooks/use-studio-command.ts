import type { IpcResponse } from '@shared/core/ipc-response';
import type { StudioScope } from '@shared/programs/studio-protocol';
import { useAction } from '@/hooks/use-action';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { studioId } from '../lib/studio-structure';
import { useStudioPending } from './use-studio-reads';

/** The write stays queued: it is neither saved nor lost, and the page shows it as waiting. */
export class StillQueued extends Error {}

/** The writes about one template or instance. */
export function useStudioCommand(
  scope: StudioScope,
  subjectId: string,
  onError: (error: unknown) => void = showErrorToast,
) {
  const action = useAction((error) => error instanceof StillQueued || onError(error));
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
