/*
 * Draws the bar above an open conversation: who it is with, a member count or online mark, and the
 * buttons that act on the whole conversation. Rights and the state of the info panel come in as
 * props, while the peer's presence, client and id are looked up from the conversation by hooks.
 * Archive and export start their mutation on the click itself. Deletion takes a detour through a
 * confirm dialog, whose open flag is the one piece of state kept here.
 */
import type { ConversationItem } from '@shared/chat/records';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NamesakeAddress } from '@/components/namesake-address';
import { Button, type ButtonProps } from '@/components/ui/button';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { clientTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import {
  useArchiveConversation,
  useDeleteConversation,
  useExportChat,
} from '../../hooks/use-chat-mutations';
import { usePeerClientId, usePeerId, usePeerOnline } from '../../hooks/use-chat-names';
import { ConversationAvatar } from '../conversation-avatar';

interface ConversationHeaderProps {
  conversation: ConversationItem;
  title: string;
  /**
   * Worked out by the parent from role and creator. When false, the trash button is not rendered
   * at all rather than shown disabled.
   */
  canDelete: boolean;
  /**
   * Owned by the parent, since the panel is rendered beside the message list and not in here. The
   * header needs it for the button's aria-expanded.
   */
  showsInfo: boolean;
  onToggleInfo: () => void;
}

export function ConversationHeader({
  conversation,
  title,
  canDelete,
  showsInfo,
  onToggleInfo,
}: ConversationHeaderProps) {
  const { t } = useTranslation();
  const { id, isGroup, isArchived, participantIds } = conversation;
  // Shown for direct chats alone: a group puts its member count in the same place, whatever this
  // says.
  const isOnline = usePeerOnline(conversation);
  // Without an id there is no tab to open, so the client button is left out.
  const clientId = usePeerClientId(conversation);
  const peerId = usePeerId(conversation);
  // Each action has its own mutation, so a running export disables its own button and leaves
  // archiving usable.
  const archive = useArchiveConversation();
  const exportChat = useExportChat();
  const deletion = useDeleteConversation();
  // Cleared on cancel or once the deletion has settled, failed or not. Until then the dialog stays
  // open and shows the loading state.
  const [asksToDelete, setAsksToDelete] = useState(false);

  return (
    <header className="flex h-14 shrink-0 items-center gap-3 border-hairline border-b pr-4 pl-6">
      <ConversationAvatar conversation={conversation} title={title} size="md" />
      <h1 title={title} className="truncate font-semibold text-base">
        {title}
      </h1>
      <NamesakeAddress userId={peerId} />
      <span className="shrink-0 text-2xs text-foreground-muted">
        {isGroup
          ? t('chat.groupInfo.members', { count: participantIds.length })
          : isOnline && t('common.online')}
      </span>
      <div className="ml-auto flex gap-1">
        {isGroup && (
          <Action
            icon="users"
            label={t('chat.groupInfo.title')}
            aria-expanded={showsInfo}
            onClick={onToggleInfo}
          />
        )}
        {clientId && (
          <Action
            icon="user"
            label={t('chat.actions.openClient')}
            onClick={() => openTab(clientTab(clientId, title))}
          />
        )}
        <Action
          icon={isArchived ? 'unarchive' : 'archivebox'}
          label={t(
            isArchived ? 'chat.actions.unarchiveConversation' : 'chat.actions.archiveConversation',
          )}
          disabled={archive.isPending}
          onClick={() => archive.mutate({ conversationId: id, archive: !isArchived })}
        />
        <Action
          icon="download"
          label={t('chat.actions.exportConversation')}
          disabled={exportChat.isPending}
          onClick={() => exportChat.mutate(id)}
        />
        {canDelete && (
          <Action
            icon="trash"
            label={t('chat.actions.deleteConversation')}
            onClick={() => setAsksToDelete(true)}
          />
        )}
      </div>
      <ConfirmDialog
        open={asksToDelete}
        title={t('chat.deleteConversation.title')}
        message={t('chat.deleteConversation.message', { name: title })}
        confirmLabel={t('common.delete')}
        loading={deletion.isPending}
        onConfirm={() => deletion.mutate(id, { onSettled: () => setAsksToDelete(false) })}
        onCancel={() => setAsksToDelete(false)}
      />
    </header>
  );
}

/** Loses its label when the page is narrow. */
const Action = ({ icon, label, ...rest }: ButtonProps & { icon: IconName; label: string }) => (
  <Button {...rest} type="button" variant="ghost" size="sm" title={label} aria-label={label}>
    <UIcon name={icon} size={14} />
    <span className="@max-[960px]:hidden">{label}</span>
  </Button>
);
