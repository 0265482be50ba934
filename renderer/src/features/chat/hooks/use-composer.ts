import { useEffect, useEffectEvent, useState } from 'react';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { i18n } from '@/i18n';
import type { MessageItem } from '@/lib/chat/view-models';
import { useChatStore } from '@/stores/chat-store';
import { deriveMentionedUserIds, type MentionCandidate } from '../lib/mentions';
import { useUpdateMessage } from './use-chat-mutations';
import { useStoredMessage } from './use-chat-queries';
import type { ContextSend } from './use-context-send';
import { useTypingNotice } from './use-typing-notice';

type Target = 'replyingTo' | 'editingMessage';

/** The store serves every open conversation; another one's target is none of this view's business. */
const ownTarget = (message: MessageItem | null, conversationId: string) =>
  message?.conversationId === conversationId ? message : null;

function clearTarget(target: Target, conversationId: string): void {
  if (ownTarget(useChatStore.getState()[target], conversationId))
    useChatStore.setState({ [target]: null });
}

/** The composer's text. An edit has a text of its own, so the draft is still there afterwards. */
export function useComposer(
  conversationId: string,
  candidates: readonly MentionCandidate[],
  { sendContextMessage, isSending, stagedReference }: ContextSend,
  isBlocked: boolean,
) {
  const replyingTo = useChatStore((chat) => ownTarget(chat.replyingTo, conversationId));
  const chosen = useChatStore((chat) => ownTarget(chat.editingMessage, conversationId));
  const [draft, setDraft] = useState('');
  const [edit, setEdit] = useState<{ message: MessageItem; text: string }>();
  // A half typed edit outlasts a reply, and whatever is edited in another conversation.
  const editing = chosen ?? (replyingTo ? null : (edit?.message ?? null));
  const update = useUpdateMessage(conversationId);
  const typing = useTypingNotice(conversationId);
  const editedText = editing && (edit?.message.id === editing.id ? edit.text : editing.content);
  const text = editedText ?? draft;
  const content = text.trim();
  const canSubmit = content !== '' && !isBlocked && !update.isPending;

  const cancelReply = () => clearTarget('replyingTo', conversationId);
  function endEdit(): void {
    clearTarget('editingMessage', conversationId);
    setEdit(undefined);
  }
  useEffect(
    () => () => {
      clearTarget('replyingTo', conversationId);
      clearTarget('editingMessage', conversationId);
    },
    [conversationId],
  );

  const unsent = [draft.trim(), edit?.text === edit?.message.content ? '' : edit?.text]
    .filter(Boolean)
    .join('\n\n');
  const target = editing ?? replyingTo;
  const isTargetGone = useStoredMessage(conversationId, target?.id ?? null).data === null;
  const keepAsDraft = useEffectEvent(() => {
    setDraft(unsent);
    endEdit();
    cancelReply();
  });
  useEffect(() => {
    if (isTargetGone) keepAsDraft();
  }, [isTargetGone]);
  useUnsentGuard({
    isUnsent: unsent !== '',
    isSending: isSending || update.isPending,
    reason: i18n.t('chat.composer.unsent'),
    text: unsent,
    discard() {
      setDraft('');
      endEdit();
    },
  });

  function setText(next: string): void {
    if (editing) {
      setEdit({ message: editing, text: next });
      return;
    }
    setDraft(next);
    if (next.trim()) typing.start();
    else typing.stop();
  }

  function send(): void {
    const mentionedUserIds = deriveMentionedUserIds(content, candidates);
    const payload = {
      conversationId,
      content,
      ...(replyingTo && { replyToId: replyingTo.id }),
      ...(mentionedUserIds.length > 0 && { mentionedUserIds }),
    };
    const clear = () => {
      // What was typed while the send ran stays.
      setDraft((current) => (current.startsWith(draft) ? current.slice(draft.length) : current));
      cancelReply();
    };
    if (!sendContextMessage(payload, stagedReference && clear)) return;
    if (!stagedReference) clear();
    typing.stop();
  }

  function saveEdit(message: MessageItem): void {
    const onSuccess = () => {
      const { editingMessage, setEditingMessage } = useChatStore.getState();
      if (editingMessage?.id === message.id) setEditingMessage(null);
      setEdit((current) => {
        if (current?.message.id !== message.id) return current;
        // What was typed while the edit was being saved is the next one.
        const next = { message: { ...message, content }, text: current.text };
        return current.text === text ? undefined : next;
      });
    };
    const mentionedUserIds = deriveMentionedUserIds(content, candidates);
    update.mutate({ messageId: message.id, content, mentionedUserIds }, { onSuccess });
  }

  function submit(): void {
    if (!canSubmit) return;
    if (!editing) send();
    else if (content === editing.content) endEdit();
    else saveEdit(editing);
  }

  const cancel = editing ? endEdit : cancelReply;
  return { text, setText, submit, canSubmit, replyingTo, editing, cancel };
}

export type ComposerState = ReturnType<typeof useComposer>;
