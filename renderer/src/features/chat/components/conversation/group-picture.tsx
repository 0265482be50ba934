/*
 * Shows a group's picture beside a button that replaces it. A click runs one guarded attempt:
 * choose a file, upload it, then hand the resulting address to the conversation update.
 */
import type { ConversationItem } from '@shared/chat/records';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { PICTURE_FILES } from '@/features/settings/lib/change-picture';
import { showErrorToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { useAttempt } from '../../hooks/use-attempt';
import { useUpdateConversation } from '../../hooks/use-chat-mutations';
import { ConversationAvatar } from '../conversation-avatar';

/** A group's picture, which an admin may replace. */
export function GroupPicture({ conversation }: { conversation: ConversationItem }) {
  const { t } = useTranslation();
  const update = useUpdateConversation();
  const attempt = useAttempt(showErrorToast);
  const change = () =>
    attempt.run(async (guard) => {
      // Read before the file dialog opens, so the upload names the account that began the change
      // even if another one signs in meanwhile.
      const { userId = '', companyId = '' } = useAuthStore.getState();
      const [path] = unwrap(await guard(ipc.files.select({ filters: [PICTURE_FILES] })));
      // An empty selection ends the attempt without an upload.
      if (!path) return;
      const { url } = unwrap(
        await guard(ipc.files.uploadViaServer(path, undefined, { userId, companyId })),
      );
      // Not awaited, so the attempt can end while the update is still pending; the button's
      // loading state therefore joins both flags.
      update.mutate({ conversationId: conversation.id, updates: { group_avatar_url: url } });
    });
  return (
    <div className="flex items-center gap-3">
      <ConversationAvatar conversation={conversation} title={conversation.title} size="lg" />
      <Button
        type="button"
        variant="secondary"
        loading={attempt.isRunning || update.isPending}
        onClick={change}
      >
        {t('chat.groupInfo.changePicture')}
      </Button>
    </div>
  );
}
