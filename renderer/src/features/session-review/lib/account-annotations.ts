import { annotationItemName } from '@shared/media/video-annotation';
import { ipc, unwrap } from '@/lib/ipc';
import { accountStorage } from '@/stores/account-storage';
import { parseStoredAnnotations } from './annotation-storage';
import { VideoAnnotationStore } from './video-annotation-store';

export const annotationsOfClip = (account: string, mediaId: string) =>
  new VideoAnnotationStore(annotationItemName(account, mediaId), accountStorage, {
    list: async () => unwrap(await ipc.videoAnnotations.list(account, mediaId)).annotations,
    put: async (annotation) => unwrap(await ipc.videoAnnotations.put(account, annotation)),
    remove: async (id) => unwrap(await ipc.videoAnnotations.delete(account, mediaId, id)),
  });

/** How many changes wait, by clip. */
function waitingByClip(account: string): [mediaId: string, count: number][] {
  const prefix = annotationItemName(account, '');
  return accountStorage
    .keys()
    .filter((key) => key.startsWith(prefix))
    .map((key): [string, number] => [
      key.slice(prefix.length),
      parseStoredAnnotations(accountStorage.getItem(key)).outbox.length,
    ])
    .filter(([, count]) => count > 0);
}

export const countWaitingAnnotations = (account: string): number =>
  waitingByClip(account).reduce((sum, [, count]) => sum + count, 0);

/** Sends what was made offline on clips that nobody has open any more. Never rejects. */
export async function sendWaitingAnnotations(account: string, signal: AbortSignal): Promise<void> {
  const stopped = new Promise<void>((resolve) => {
    signal.addEventListener('abort', () => resolve(), { once: true });
  });
  for (const [mediaId] of waitingByClip(account)) {
    if (signal.aborted) return;
    const clip = annotationsOfClip(account, mediaId);
    await Promise.race([clip.start(), stopped]);
    clip.stop();
    // The server is out of reach for the other clips too.
    if (clip.getSnapshot().failed) return;
  }
}
