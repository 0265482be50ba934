/*
 * Takes a recorded clip through a temporary file and an upload to a link on the set's row. The
 * target is read again around the slow steps, since the set may vanish or gain another video
 * meanwhile. One token in a ref marks the running attempt, and clearing it on unmount silences
 * whatever that attempt would still report.
 */
import { useEffect, useRef } from 'react';
import type { PreparedVideoClip } from '@/features/chat/lib/video-recording';
import { useSentence } from '@/hooks/use-sentence';
import { friendlyError } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { changeSet, readSessionEntries } from '../lib/session-writes';
import type { SessionWriter } from './use-session-tracker';

class Refusal extends Error {
  constructor(readonly reason: 'videoTargetGone' | 'videoTaken') {
    super(reason);
  }
}

/** Uploads a clip and links it to a set. Its host is remounted for another session or account. */
export function useSetVideoUpload(
  sessionId: string,
  setId: string,
  write: SessionWriter,
  onDone: () => void,
) {
  const [error, sayError] = useSentence();
  const running = useRef<symbol>(null);
  // Kept after a failed link, so that sending the same blob again skips the upload and only
  // repeats the check and the link.
  const uploaded = useRef<{ blob: Blob; mediaId: string }>(null);
  useEffect(
    () => () => {
      running.current = null;
    },
    [],
  );

  async function send({ blob, extension }: PreparedVideoClip): Promise<void> {
    // A second call during an upload is dropped, not queued.
    if (running.current) return;
    const token = Symbol();
    running.current = token;
    // Read once at the start, so the upload stays bound to the account that began it.
    const { userId, companyId } = useAuthStore.getState();
    const isCurrent = () => running.current === token;

    // Asks the mirror, which learns what was stored elsewhere before the screen does.
    async function checkTarget(): Promise<void> {
      const session = unwrap(await ipc.entity('workoutSessions').get(sessionId));
      const sets = (await readSessionEntries(sessionId)).flatMap((entry) => entry.sets);
      const set = session && sets.find(({ id }) => id === setId);
      // Also ends an attempt whose host has unmounted; the catch below then says nothing.
      if (!set || !isCurrent()) throw new Refusal('videoTargetGone');
      // The client has filmed it, too, and nothing else leads to their clip.
      if (set.video_media_id) throw new Refusal('videoTaken');
    }

    sayError();
    try {
      if (!userId || !companyId) throw new Refusal('videoTargetGone');
      await checkTarget();
      if (uploaded.current?.blob !== blob) {
        const bytes = new Uint8Array(await blob.arrayBuffer());
        const { filePath } = unwrap(
          await ipc.chat.saveTempMediaFile(bytes, extension, 'set-video'),
        );
        await checkTarget();
        const media = unwrap(
          await ipc.files.uploadViaServer(filePath, undefined, { userId, companyId }),
        );
        // Stored ahead of the last check, so a refusal there doesn't cost a second upload.
        uploaded.current = { blob, mediaId: media.id };
        await checkTarget();
      }
      const video_media_id = uploaded.current.mediaId;
      // A failed write resolves to false and has shown its own error, so nothing is thrown here.
      const isLinked = await write(() => changeSet(sessionId, setId, () => ({ video_media_id })));
      if (isLinked && isCurrent()) onDone();
    } catch (cause) {
      if (!isCurrent()) return;
      console.error('[SessionTracker] Failed to upload set video:', cause);
      sayError((t) =>
        cause instanceof Refusal ? t(`workouts.session.${cause.reason}`) : friendlyError(cause, t),
      );
    } finally {
      if (isCurrent()) running.current = null;
    }
  }
  return { send, error };
}
