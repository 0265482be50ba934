import { useContext, useLayoutEffect, useState } from 'react';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { i18n } from '@/i18n';
import type { MessageItem } from '@/lib/chat/view-models';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { carryWords, takeCarriedWords } from '@/stores/carried-words';
import { deriveMentionedUserIds, type MentionCandidate } from '../lib/mentions';
import type { MessagePayload } from '../lib/message-payload';
import { useUpdateMessage } from './use-chat-mutations';
import type { ContextSend } from './use-context-send';
import { isEdit, unsavedOf, useMessageTargets } from './use-message-targets';
import { useTypingNotice } from './use-typing-notice';

/** The composer's text. An edit has a text of its own, so the draft is still there afterwards. */
export function useComposer(
  conversationId: string,
  candidates: readonly MentionCandidate[],
  { sendContextMessage, isSending, stagedReference }: ContextSend,
) {
  const [draft, setDraft] = useState('');
  const [targets, setTargets] = useMessageTargets(conversationId);
  const target = targets.at(-1);
  const editing = target && isEdit(target) ? target.message : null;
  const answered = targets.find((each) => !isEdit(each))?.message ?? null;
  const replyingTo = editing ? null : answered;
  const update = useUpdateMessage(conversationId);
  const typing = useTypingNotice(conversationId);
  const text = target?.text ?? draft;
  const content = text.trim();
  const canSubmit = content !== '' && !update.isPending;
  const cancel = () => setTargets(targets.slice(0, -1));

  // The same conversation may be open in a third window, where other words are being written.
  const place = `${useContext(EditorTabContext)} ${conversationId}`;
  const unsent = [draft.trim(), ...targets.map(unsavedOf)].filter(Boolean).join('\n\n');
  useUnsentGuard({
    isUnsent: unsent !== '',
    isSending: isSending || update.isPending,
    reason: i18n.t('chat.composer.unsent'),
    text: unsent,
    discard() {
      setDraft('');
      setTargets([]);
    },
    // An answer or an edit would arrive as a message of its own.
    carry: targets.length === 0 ? () => carryWords(place, draft) : undefined,
  });
  useLayoutEffect(() => takeCarriedWords(place, setDraft), [place]);

  function setText(next: string): void {
    if (editing) {
      setTargets([...targets.slice(0, -1), { message: editing, text: next }]);
      return;
    }
    setDraft(next);
    if (next.trim()) typing.start();
    else typing.stop();
  }

  /** What is sent next, of whatever kind, is the answer. */
  function sendAnswer(payload: MessagePayload, clearText = () => {}): boolean {
    const clear = () => {
      setTargets((all) => all.filter((each) => isEdit(each) || each.message.id !== answered?.id));
      clearText();
    };
    const answer = { ...payload, ...(answered && { replyToId: answered.id }) };
    if (!sendContextMessage(answer, stagedReference && clear)) return false;
    if (!stagedReference) clear();
    return true;
  }

  function send(): void {
    const mentionedUserIds = deriveMentionedUserIds(content, candidates);
    const payload = {
      conversationId,
      content,
      ...(mentionedUserIds.length > 0 && { mentionedUserIds }),
    };
    // What was typed while the send ran stays.
    const clearText = () =>
      setDraft((current) => (current.startsWith(draft) ? current.slice(draft.length) : current));
    if (sendAnswer(payload, clearText)) typing.stop();
  }

  function saveEdit(message: MessageItem): void {
    const onSuccess = () =>
      setTargets((all) =>
        all.flatMap((each) => {
          if (each.message.id !== message.id || !isEdit(each)) return each;
          // What was typed while the edit was being saved is the next one.
          return each.text === text ? [] : { message: { ...message, content }, text: each.text };
        }),
      );
    const mentionedUserIds = deriveMentionedUserIds(content, candidates);
    update.mutate({ messageId: message.id, content, mentionedUserIds }, { onSuccess });
  }

  function submit(): void {
    if (!canSubmit) return;
    // It would send the half-written draft that comes back.
    if (editing) ignoreRestOfDoubleClick();
    if (!editing) send();
    else if (content === editing.content) cancel();
    else saveEdit(editing);
  }

  return { text, setText, submit, sendAnswer, canSubmit, replyingTo, editing, cancel };
}

export type ComposerState = ReturnType<typeof useComposer>;
