/*
 * Provides the hooks that change chat data through `ipc.chat` and then bring the cached reads up
 * to date. Shared option objects name the conversation list or one conversation's messages as
 * stale, while forwarding and participant changes refresh their reads from `onSuccess`. Deleting,
 * pinning and reacting go through one helper that adds a preview of the result. Creating a
 * conversation also selects it, and leaving a group closes its tabs and clears the selection.
 */
import { CHAT_MEDIA_PREVIEW_KEY } from '@shared/chat/media';
import type { ChatConversation, ChatForwardMedia, ConversationChanges } from '@shared/chat/records';
import type { IpcResponse } from '@shared/core/ipc-response';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { i18n } from '@/i18n';
import type { MessageItem } from '@/lib/chat/view-models';
import { showSuccessToast } from '@/lib/feedback';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { trackUsage } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { closeConversationTabs } from '../lib/chat-tabs';
import {
  type MessagePreview,
  previewDeletion,
  previewPin,
  previewReaction,
} from '../lib/message-preview';

const { chat } = queryKeys;
/**
 * Spread into the options of mutations that need more than this, and passed as it is by those that
 * don't.
 */
const list = { invalidate: [chat.conversations()] };
const messagesOf = (conversationId: string) => ({ invalidate: [chat.messages(conversationId)] });
/** For failures that the screen shows itself, or that nobody needs to know about. */
const silent = { meta: { silent: true } };
/**
 * Reads the store through `getState`, so it can run in a callback after the render and subscribes
 * nothing.
 */
const select = ({ id }: ChatConversation) => useChatStore.getState().selectConversation(id);

interface Edit {
  readonly messageId: string;
  readonly content: string;
  readonly mentionedUserIds: readonly string[];
}

/**
 * Has no preview, unlike deleting or pinning, so this hook leaves the old text in place until the
 * messages are read again.
 */
export const useUpdateMessage = (conversationId: string) =>
  useIpcMutation(
    ({ messageId, content, mentionedUserIds }: Edit) =>
      ipc.chat.updateMessage(messageId, content, mentionedUserIds),
    messagesOf(conversationId),
  );

/** The messages show the change at once, whatever time the server takes. */
const useMessageChange = <Result, Variables>(
  conversationId: string,
  call: (variables: Variables) => Promise<IpcResponse<Result>>,
  preview: (variables: Variables) => MessagePreview,
) =>
  useIpcMutation(call, {
    ...messagesOf(conversationId),
    mutationKey: chat.messages(conversationId),
    onMutate: preview,
  });

export const useDeleteMessage = (conversationId: string) =>
  useMessageChange(conversationId, (id: string) => ipc.chat.deleteMessage(id), previewDeletion);

export const useRetryMessage = (conversationId: string) =>
  useIpcMutation((id: string) => ipc.chat.retryMessage(id), messagesOf(conversationId));

/**
 * Takes the whole item rather than its id, because the preview needs the present state: an
 * unpinned message is previewed as pinned, and the reverse. The call itself sends only the id.
 */
export const useTogglePinMessage = (conversationId: string) =>
  useMessageChange(
    conversationId,
    ({ id }: MessageItem) => ipc.chat.togglePinMessage(id),
    ({ id, isPinned }) => previewPin(id, !isPinned),
  );

interface Reaction {
  readonly messageId: string;
  readonly emoji: string;
}

/**
 * The user is looked up when the reaction is made, not when the hook renders, and is null if
 * nobody is signed in.
 */
const ownReaction = ({ messageId, emoji }: Reaction, isSet: boolean) =>
  previewReaction(messageId, emoji, useAuthStore.getState().userId ?? null, isSet);

export const useAddReaction = (conversationId: string) =>
  useMessageChange(
    conversationId,
    ({ messageId, emoji }: Reaction) => ipc.chat.addReaction(messageId, emoji),
    (reaction) => ownReaction(reaction, true),
  );

/**
 * Mirrors adding: the same preview with `false` takes the user's own reaction away.
 */
export const useRemoveReaction = (conversationId: string) =>
  useMessageChange(
    conversationId,
    ({ messageId, emoji }: Reaction) => ipc.chat.removeReaction(messageId, emoji),
    (reaction) => ownReaction(reaction, false),
  );

interface Forward {
  readonly content: string;
  readonly conversationIds: readonly string[];
  readonly media?: ChatForwardMedia | undefined;
}

export const useForwardMessage = () =>
  useIpcMutation(
    ({ content, conversationIds, media }: Forward) =>
      ipc.chat.forwardMessage(content, conversationIds, media),
    // Not awaited: some chat queries ask the server, and the dialog need not wait for those.
    {
      // `void` drops the promise, so a slow refresh cannot hold up the end of the mutation.
      onSuccess: (_rows, _forward, _prepared, { client }) =>
        void refreshReads(client, [chat.all()]),
    },
  );

interface Broadcast {
  readonly recipientUserIds: readonly string[];
  readonly bodyText: string;
  /**
   * Allows an explicit undefined, since the broadcast draft passes `attachment?.id` even when
   * there is no attachment.
   */
  readonly attachmentId?: string | undefined;
  readonly mentionedUserIds?: readonly string[];
}

/**
 * Silent because the broadcast draft puts a failure into its own sentence; a general report would
 * show it twice.
 */
export const useBroadcast = () =>
  useIpcMutation(
    ({ recipientUserIds, bodyText, attachmentId, mentionedUserIds }: Broadcast) =>
      ipc.chat.broadcast(recipientUserIds, bodyText, attachmentId, mentionedUserIds),
    { ...list, ...silent },
  );

export const useCreateDirectConversation = () =>
  useIpcMutation((clientId: string) => ipc.chat.createOrGetDirect(clientId), {
    ...list,
    ...silent,
    onSuccess: select,
  });

export const useCreateGroupConversation = () =>
  useIpcMutation(
    ({ title, participantIds }: { title: string; participantIds: readonly string[] }) =>
      ipc.chat.createGroup(title, participantIds),
    {
      ...list,
      ...silent,
      // Runs on success alone, so a failed attempt is neither counted nor selected.
      onSuccess(group) {
        trackUsage('chat_group_created');
        select(group);
      },
    },
  );

/**
 * One mutation serves both directions, with `archive` choosing the call, so a caller can use a
 * single pending state for the two.
 */
export const useArchiveConversation = () =>
  useIpcMutation(
    ({ conversationId, archive }: { conversationId: string; archive: boolean }) =>
      archive
        ? ipc.chat.archiveConversation(conversationId)
        : ipc.chat.unarchiveConversation(conversationId),
    list,
  );

export const useUpdateConversation = () =>
  useIpcMutation(
    ({ conversationId, updates }: { conversationId: string; updates: ConversationChanges }) =>
      ipc.chat.updateConversation(conversationId, updates),
    list,
  );

/** The runtime closes the tabs, once the main process announces the deletion. */
export const useDeleteConversation = () =>
  useIpcMutation((id: string) => ipc.chat.deleteConversation(id));

export const useLeaveGroup = () =>
  useIpcMutation((id: string) => ipc.chat.leaveGroup(id), {
    ...list,
    // The id comes from the mutation's variables, as the result is not used. Unlike deletion, the
    // tabs are closed right here.
    onSuccess(_result, id) {
      closeConversationTabs(id);
      useChatStore.getState().selectConversation(null);
    },
  });

/**
 * The texts are translated at the moment of the call and handed over with it, so the export uses
 * the language then in force. It names no reads to invalidate.
 */
export const useExportChat = () =>
  useIpcMutation(
    (id: string) =>
      ipc.chat.exportChat(id, {
        unknownSender: i18n.t('common.unknownPerson'),
        dialogTitle: i18n.t('chat.actions.exportConversation'),
        fileTypeName: i18n.t('chat.export.fileType'),
        attachments: {
          image: i18n.t(CHAT_MEDIA_PREVIEW_KEY.image),
          video: i18n.t(CHAT_MEDIA_PREVIEW_KEY.video),
          audio: i18n.t(CHAT_MEDIA_PREVIEW_KEY.audio),
          document: i18n.t(CHAT_MEDIA_PREVIEW_KEY.document),
        },
      }),
    {
      // A call can succeed without a file having been written; that ends with no message.
      onSuccess(isWritten) {
        if (isWritten) showSuccessToast(i18n.t('chat.export.saved'));
      },
    },
  );

export const useMarkAsRead = () =>
  useIpcMutation((id: string) => ipc.chat.markConversationAsRead(id), { ...list, ...silent });

/**
 * Turns a call with two arguments into a mutation, which takes a single object of variables.
 */
const useParticipantMutation = (
  call: (conversationId: string, userId: string) => Promise<IpcResponse<true>>,
) =>
  useIpcMutation(
    ({ conversationId, userId }: { conversationId: string; userId: string }) =>
      call(conversationId, userId),
    {
      // Returns the promise, where forwarding drops it, so that the mutation can wait for the
      // participants and the conversation list to be refreshed.
      onSuccess: (_result, { conversationId }, _prepared, { client }) =>
        refreshReads(client, [chat.participants(conversationId), chat.conversations()]),
    },
  );

/**
 * These methods are passed on bare and called without their object, so they must not depend on
 * `this`.
 */
export const useAddParticipant = () => useParticipantMutation(ipc.chat.addParticipant);
export const useRemoveParticipant = () => useParticipantMutation(ipc.chat.removeParticipant);
export const usePromoteToAdmin = () => useParticipantMutation(ipc.chat.promoteToAdmin);
export const useDemoteFromAdmin = () => useParticipantMutation(ipc.chat.demoteFromAdmin);
