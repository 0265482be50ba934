/*
 * Leads from a recorded set to the chat with its client. A press gets or creates the direct
 * conversation, stages the set as a draft there, and only then opens the tab and tells the parent.
 * The steps run in that order so that a failure at any of the first two leaves the user where they
 * are, with a sentence below the button.
 */
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { useSentence } from '@/hooks/use-sentence';
import { friendlyError } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { useAttempt } from '../../hooks/use-attempt';
import { openConversation } from '../../lib/chat-tabs';
import { refreshConversationList } from '../../lib/refresh-conversation-list';
import { setVideoDraftKey } from '../../lib/set-video-draft-key';

interface SetVideoChatEntryProps {
  reference: SetVideoReference;
  /**
   * Called only once the conversation has been opened, not after a failure.
   */
  onOpened: () => void;
  /** Set while an editor holds unsaved changes. */
  disabled?: boolean;
}

/** Opens the conversation with the set's client, with the set staged for the next message. */
export function SetVideoChatEntry({
  reference,
  onOpened,
  disabled = false,
}: SetVideoChatEntryProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const [error, sayError] = useSentence();
  const attempt = useAttempt((failure) => sayError((t) => friendlyError(failure, t)));

  function open() {
    const { userId, companyId } = useAuthStore.getState();
    // A client looking at their own set has nobody to write to here.
    if (userId === reference.client_id) return;
    void attempt.run(async (guard) => {
      // Clears the sentence of an earlier try.
      sayError();
      const response = await guard(ipc.chat.createOrGetDirect(reference.client_id, true));
      // A response with an error goes through unwrap, so that its own message is shown. One that
      // has neither success nor an error counts as no conversation and gets the general sentence
      // below.
      const conversation = response.success || response.error ? unwrap(response) : undefined;
      // Compared with false, so that a response that doesn't say whether it is a group is refused
      // too.
      if (!conversation?.id || conversation.is_group !== false)
        return sayError((t) => t('chat.setVideo.unavailable'));
      // Uses the user and company from the moment of the press, read before the request.
      const key = setVideoDraftKey(userId, companyId, conversation.id);
      // Refused when another set is already waiting in this chat, which would otherwise be
      // replaced unseen.
      if (!useChatStore.getState().stageSetVideoDraft(key, reference)) {
        return sayError((t) => t('chat.setVideo.existingDraft'));
      }
      // Not awaited, so the tab opens without waiting for the list.
      void refreshConversationList(cache);
      openConversation(conversation.id, t('chat.setVideo.feedback'));
      onOpened();
    });
  }

  return (
    <div
      title={disabled ? t('common.unsavedEditorBlocked') : undefined}
      className="flex flex-col items-start gap-1"
    >
      <Button
        type="button"
        variant="secondary"
        size="sm"
        disabled={disabled}
        loading={attempt.isRunning}
        onClick={open}
      >
        <UIcon name="reply" size={14} />
        {t('chat.setVideo.reply')}
      </Button>
      {error && (
        <p role="alert" className="text-2xs text-danger-ink">
          {error}
        </p>
      )}
    </div>
  );
}
