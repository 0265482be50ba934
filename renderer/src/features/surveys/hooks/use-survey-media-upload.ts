/*
 * Lets the user pick a file, uploads it, links it to the survey and returns what a content block
 * needs to refer to it. `upload` admits one run at a time and turns failures into the error state,
 * while `attach` does the steps and checks between them whether the result is still wanted. Media
 * whose link failed or whose target is gone is deleted again. A null result means cancelled,
 * dropped, failed or refused because another upload was running.
 */
import { useEffect, useRef, useState } from 'react';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { type Sentence, useSentence } from '@/hooks/use-sentence';
import { friendlyError } from '@/lib/friendly-error';
import { ipc } from '@/lib/ipc';
import { unwrap } from '@/lib/ipc/unwrap';
import { useAuthStore } from '@/stores/auth-store';
import type { BlockMediaType, Poster } from '../lib/content-block';

/** Content types by extension, for the picker's filter and for a server that names none. */
const FILE_KINDS: Record<BlockMediaType, { name: string; types: Record<string, string> }> = {
  image: {
    name: 'Images',
    types: {
      jpg: 'image/jpeg',
      jpeg: 'image/jpeg',
      png: 'image/png',
      gif: 'image/gif',
      webp: 'image/webp',
      svg: 'image/svg+xml',
      bmp: 'image/bmp',
      avif: 'image/avif',
    },
  },
  video: {
    name: 'Videos',
    types: {
      mp4: 'video/mp4',
      webm: 'video/webm',
      mov: 'video/quicktime',
      avi: 'video/x-msvideo',
      mkv: 'video/x-matroska',
      ogg: 'video/ogg',
    },
  },
  pdf: { name: 'PDF Documents', types: { pdf: 'application/pdf' } },
};

type UploadState = 'idle' | 'selecting' | 'uploading' | 'linking' | 'done' | 'error';

/** Only for an upload that never reached a block: any other file may be shared with copies. */
async function deleteMedia(mediaItemId: string): Promise<void> {
  // A failed deletion is swallowed, so that it can't replace the error that led to it.
  await ipc
    .entity('mediaItems')
    .delete(mediaItemId)
    .catch(() => {});
}

/** Uploads the files of content blocks, one at a time. Failures end up in `error`. */
export function useSurveyMediaUpload() {
  const [state, setState] = useState<UploadState>('idle');
  const [error, sayError] = useSentence();
  // A ref and not state, because a second call before the next render must see it.
  const isRunning = useRef(false);
  const isOpen = useRef(false);
  // Set to true in the effect, so that it opens again when React's strict mode runs the cleanup
  // and mounts once more.
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  // Without a failure this clears the last message. It returns null so that callers can end and
  // return in one step.
  function end(next: UploadState, failure?: Sentence): null {
    setState(next);
    sayError(failure);
    return null;
  }

  async function attach(
    mediaType: BlockMediaType,
    surveyId: string,
    isTargetAvailable: () => boolean,
  ) {
    const { name, types } = FILE_KINDS[mediaType];
    const { userId = null, companyId = null } = useAuthStore.getState();
    // Taken before the first wait, to notice a change of actor while the picker or the upload is
    // open.
    const scope = currentActorScope();
    const isSameActor = () => currentActorScope() === scope;
    const isWanted = () => isSameActor() && isOpen.current && isTargetAvailable();

    end('selecting');
    const [path] = unwrap(
      await ipc.files.select({ filters: [{ name, extensions: Object.keys(types) }] }),
    );
    if (!path || !isWanted()) return end('idle');
    setState('uploading');
    const media = unwrap(await ipc.files.uploadViaServer(path, undefined, { userId, companyId }));
    // Skipped once the actor has changed, since the request would then run as somebody else.
    async function dropMedia(): Promise<void> {
      if (isSameActor()) await deleteMedia(media.id);
    }
    try {
      if (isWanted()) {
        setState('linking');
        const link = { entity_type: 'survey', entity_id: surveyId, media_id: media.id };
        unwrap(await ipc.entity('entityMedia').create(link));
      }
    } catch (failure) {
      await dropMedia();
      throw failure;
    }
    // Asked again because the block can vanish while the link is being created; the file would
    // otherwise stay behind with no block.
    if (!isWanted()) {
      await dropMedia();
      return end('idle');
    }
    setState('done');
    // '/clips/Squat.MOV' gives 'mov' and so 'video/quicktime', unless the server names a type. An
    // extension not listed ends in the generic type.
    const extension = path.slice(path.lastIndexOf('.') + 1).toLowerCase();
    const mimeType = media.mime_type || types[extension] || 'application/octet-stream';
    return { mediaItemId: media.id, mediaUrl: media.url, fileName: media.filename, mimeType };
  }

  async function upload(...request: Parameters<typeof attach>) {
    // The refused call leaves the state and error of the running upload alone.
    if (isRunning.current) return null;
    isRunning.current = true;
    try {
      return await attach(...request);
    } catch (failure) {
      return end('error', (t) => friendlyError(failure, t));
    } finally {
      isRunning.current = false;
    }
  }

  async function uploadPoster(
    surveyId: string,
    isTargetAvailable: () => boolean,
  ): Promise<Poster | null> {
    const media = await upload('image', surveyId, isTargetAvailable);
    if (!media) return null;
    // A poster needs both values, and blanks count as missing. The state then goes to 'error',
    // although `attach` had already set 'done'.
    const [url, mediaItemId] = [media.mediaUrl?.trim(), media.mediaItemId?.trim()];
    return url && mediaItemId
      ? { url, mediaItemId }
      : end('error', (t) => t('surveys.builder.media.noCoverReference'));
  }

  const isUploading = state === 'selecting' || state === 'uploading' || state === 'linking';
  return { upload, uploadPoster, state, isUploading, error };
}
