import { sum } from '@shared/core/numbers';
import { annotationItemName } from '@shared/media/video-annotation';
import type { TFunction } from 'i18next';
import { formatDate } from '@/lib/format';
import { ipc, unwrap } from '@/lib/ipc';
import { accountStorage } from '@/stores/account-storage';
import { offerWords } from '@/stores/unsaved-words';
import { parseStoredAnnotations, type RejectedAnnotation, refusalOf } from './annotation-storage';
import { VideoAnnotationStore } from './video-annotation-store';

export const annotationsOfClip = (account: string, mediaId: string) =>
  new VideoAnnotationStore(annotationItemName(account, mediaId), accountStorage, {
    list: async () => unwrap(await ipc.videoAnnotations.list(account, mediaId)).annotations,
    put: async (annotation) => unwrap(await ipc.videoAnnotations.put(account, annotation)),
    remove: async (id) => unwrap(await ipc.videoAnnotations.delete(account, mediaId, id)),
  });

function storedClips(account: string) {
  const prefix = annotationItemName(account, '');
  return accountStorage
    .keys()
    .filter((key) => key.startsWith(prefix))
    .map((key) => ({
      mediaId: key.slice(prefix.length),
      ...parseStoredAnnotations(accountStorage.getItem(key)),
    }));
}

/** The changes that the server doesn't have. Of those it has refused, the user decides. */
export function countUnsentAnnotations(account: string) {
  const clips = storedClips(account);
  const refused = sum(clips.map(({ rejected }) => rejected.length));
  return { refused, total: refused + sum(clips.map(({ outbox }) => outbox.length)) };
}

/** Nobody sees the clip, where it can be sent again. */
function handBack(refused: RejectedAnnotation): void {
  const { createdAt, text } = refused.annotation;
  const notice = (t: TFunction) =>
    t('clients.sessionDetail.review.refusedOfClip', {
      date: formatDate(createdAt),
      reason: t(`clients.sessionDetail.review.rejected.${refusalOf(refused)}`),
    });
  if (text) offerWords(notice, text);
}

/** Sends what was made offline on clips that nobody has open any more. Never rejects. */
export async function sendWaitingAnnotations(account: string, signal: AbortSignal): Promise<void> {
  const stopped = new Promise<void>((resolve) => {
    signal.addEventListener('abort', () => resolve(), { once: true });
  });
  for (const { mediaId, outbox } of storedClips(account)) {
    if (signal.aborted) return;
    if (outbox.length === 0) continue;
    const clip = annotationsOfClip(account, mediaId);
    await Promise.race([clip.start(), stopped]);
    const { access, failed, rejected } = clip.getSnapshot();
    for (const refused of rejected) {
      const { id } = refused.annotation;
      if (outbox.some(({ annotation }) => annotation.id === id)) handBack(refused);
      // Such as that of a client who is lost: it can't be opened to decide.
      if (access !== 'open') clip.discard(id);
    }
    clip.stop();
    // The server is out of reach for the other clips too.
    if (failed) return;
  }
}
