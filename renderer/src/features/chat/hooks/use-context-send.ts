/*
 * Sends the messages of one conversation and attaches the set video that is staged for it in the
 * chat store. The stage is keyed by user, company and conversation, and a send compares its key
 * with the current account to notice a change. `sendContextMessage` answers at once whether the
 * message was taken. The outcome comes later: success through `onSuccess`, and failure through
 * `uploadError` if a set video was attached.
 */
import { useCallback, useRef } from 'react';
import { useSentence } from '@/hooks/use-sentence';
import { friendlyError } from '@/lib/friendly-error';
import { trackUsage } from '@/lib/usage/reporting';
import { type AuthState, useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { chatSendUsage } from '../lib/chat-usage';
import type { MessagePayload } from '../lib/message-payload';
import { setVideoDraftKey } from '../lib/set-video-draft-key';
import { useSendMessage } from './use-send-message';

/** Returns false when the message was not taken. */
export type SendContextMessage = (payload: MessagePayload, onSuccess?: () => void) => boolean;

/** The one hand-off of every message of a conversation. A staged set video rides on the next. */
export function useContextSend(conversationId: string, isGroup: boolean, onHandedOff: () => void) {
  const keyOf = useCallback(
    ({ userId, companyId }: AuthState) => setVideoDraftKey(userId, companyId, conversationId),
    [conversationId],
  );
  const contextKey = useAuthStore(keyOf);
  const stagedReference = useChatStore((chat) => chat.setVideoDrafts.get(contextKey));
  const { mutateAsync: send, isPending: isSending } = useSendMessage();
  const [uploadError, sayUploadError] = useSentence();
  // A ref and not state, because a second call before the next render must already see it.
  const isReferenceInFlight = useRef(false);

  const sendContextMessage = useCallback<SendContextMessage>(
    (message, onSuccess) => {
      const isLive = () => keyOf(useAuthStore.getState()) === contextKey;
      const { setVideoDrafts, clearSetVideoDraft } = useChatStore.getState();
      const reference = setVideoDrafts.get(contextKey);
      // While a staged set video is on its way, further messages are refused, since each would
      // carry the same reference again. Without one, sends may overlap.
      if (!isLive() || (reference && isReferenceInFlight.current)) return false;
      if (reference) isReferenceInFlight.current = true;
      const payload = { ...message, ...(reference && { setVideoReference: reference }) };
      void send(payload)
        .then(
          () => {
            trackUsage('chat_message_sent', chatSendUsage(payload, isGroup));
            if (reference) clearSetVideoDraft(contextKey, reference);
            if (isLive()) onSuccess?.();
          },
          (error: unknown) => {
            if (reference && isLive()) sayUploadError((t) => friendlyError(error, t));
          },
        )
        .finally(() => {
          if (reference) isReferenceInFlight.current = false;
        });
      // This runs before the send can settle, so it clears the error of an earlier attempt and
      // never that of this one.
      sayUploadError();
      onHandedOff();
      return true;
    },
    [keyOf, contextKey, send, isGroup, onHandedOff, sayUploadError],
  );

  const unstageReference = () => {
    if (stagedReference) useChatStore.getState().clearSetVideoDraft(contextKey, stagedReference);
  };
  return {
    sendContextMessage,
    isSending,
    stagedReference,
    unstageReference,
    uploadError,
    sayUploadError,
  };
}

export type ContextSend = ReturnType<typeof useContextSend>;
