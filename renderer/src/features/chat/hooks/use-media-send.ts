/*
 * Takes a picked file or a recording through the same steps: get a path on disk, upload the file,
 * build the payload and hand it to the conversation's sender. The steps run as one attempt, with
 * their waits going through its `guard`, and `showRecorder` cancels that attempt. Whatever the
 * attempt reports as an error is logged and shown through `sayUploadError`.
 */
import type { UploadedMedia } from '@shared/bridge/members/files';
import { CHAT_UPLOAD_EXTENSIONS } from '@shared/chat/media';
import type { IpcResponse } from '@shared/core/ipc-response';
import { useEffect, useState } from 'react';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, onIdentityChange } from '@/stores/identity-change';
import {
  buildAttachmentPayload,
  buildVideoMessagePayload,
  buildVoiceMessagePayload,
  type MessagePayload,
} from '../lib/message-payload';
import { UploadFailed, uploadErrorText, uploadStep } from '../lib/upload-error';
import {
  MAX_CHAT_VIDEO_BYTES,
  MAX_CHAT_VIDEO_MIB,
  type PreparedVideoClip,
} from '../lib/video-recording';
import { type Guard, useAttempt } from './use-attempt';
import type { ContextSend } from './use-context-send';

type Recorder = 'voice' | 'video';
type SaveFile = (bytes: Uint8Array) => Promise<IpcResponse<{ filePath: string }>>;

/**
 * A recording exists only in memory while the upload takes a path, so the bytes are first saved to
 * a temporary file.
 */
async function saveRecording(guard: Guard, blob: Blob, save: SaveFile): Promise<string> {
  const bytes = new Uint8Array(await guard(blob.arrayBuffer()));
  return uploadStep(await guard(save(bytes))).filePath;
}

/** Sends attachments and recordings, one at a time. A recorder closes only after its hand-off. */
export function useMediaSend(
  conversationId: string,
  handOff: (payload: MessagePayload) => boolean,
  sayUploadError: ContextSend['sayUploadError'],
) {
  const [recorder, setRecorder] = useState<Recorder>();
  const attempt = useAttempt((error) => {
    console.error(
      `[Chat] Failed to ${recorder ? `send ${recorder} message` : 'attach media'}:`,
      error,
    );
    sayUploadError(uploadErrorText(error));
  });
  // An open recorder belongs to the account it was opened under, so a change of identity closes
  // it.
  useEffect(() => onIdentityChange(ACCOUNT, () => setRecorder(undefined)), []);

  const send = (
    getFile: (guard: Guard) => Promise<string | undefined>,
    toPayload: (upload: UploadedMedia) => MessagePayload,
  ) =>
    attempt.run(async (guard) => {
      // The account is read before the file is picked or saved, so the upload names the one under
      // which the attempt began, even if it changes meanwhile.
      const { userId = '', companyId = '' } = useAuthStore.getState();
      sayUploadError();
      const path = await guard(getFile(guard));
      // Without a path, as when the file dialog returns none, the attempt ends quietly and no
      // error is shown.
      if (!path) return;
      const upload = uploadStep(
        await guard(ipc.files.uploadViaServer(path, undefined, { userId, companyId })),
      );
      // A refused hand-off is turned into an error, which skips the next line, so the recorder
      // stays open for another try.
      if (!handOff(toPayload(upload))) throw new UploadFailed();
      setRecorder(undefined);
    });

  const attach = () =>
    send(
      async () => {
        const picked = await ipc.chat.openFileDialog({
          filters: [{ name: 'Media', extensions: CHAT_UPLOAD_EXTENSIONS }],
        });
        return picked.success ? picked.data?.filePath : undefined;
      },
      (upload) => buildAttachmentPayload(conversationId, upload),
    );

  function sendVoice(blob: Blob, waveform: readonly number[]) {
    // As "webm" the upload would be typed as video.
    const extension = blob.type.includes('webm') ? 'weba' : 'oga';
    return send(
      (guard) =>
        saveRecording(guard, blob, (bytes) => ipc.chat.saveTempAudioFile(bytes, extension)),
      (upload) => buildVoiceMessagePayload(conversationId, upload, waveform),
    );
  }

  function sendVideo({ blob, extension }: PreparedVideoClip) {
    // Checked before the attempt starts, so a clip that is too large is neither saved nor
    // uploaded. One of exactly the limit still passes.
    if (blob.size > MAX_CHAT_VIDEO_BYTES) {
      return sayUploadError((t) => t('chat.video.tooLarge', { limit: MAX_CHAT_VIDEO_MIB }));
    }
    return send(
      (guard) =>
        saveRecording(guard, blob, (bytes) =>
          ipc.chat.saveTempMediaFile(bytes, extension, 'video'),
        ),
      (upload) => buildVideoMessagePayload(conversationId, upload),
    );
  }

  // Opening, switching and closing all cancel the running attempt and clear the last error first.
  // Without an argument it closes the recorder, which is why it can serve as `discard` below.
  function showRecorder(next?: Recorder): void {
    attempt.cancel();
    sayUploadError();
    setRecorder(next);
  }

  useUnsentGuard({
    isUnsent: recorder !== undefined || attempt.isRunning,
    // An upload may take minutes, and discarding it is the way out.
    isSending: false,
    reason: i18n.t('chat.composer.unsent'),
    discard: showRecorder,
  });

  return { recorder, showRecorder, attach, sendVoice, sendVideo, isUploading: attempt.isRunning };
}

export type MediaSend = ReturnType<typeof useMediaSend>;
