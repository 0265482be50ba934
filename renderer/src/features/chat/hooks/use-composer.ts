import { useContext, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { i18n } from '@/i18n';
import type { MessageItem } from '@/lib/chat/view-models';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { carryWords, takeCarriedWords } from '@/stores/carried-words';
import { useChatStore } from '@/stores/chat-store';
import { offerWords } from '@/stores/unsaved-words';
import { deriveMentionedUserIds, type MentionCandidate } from '../lib/mentions';
import type { MessagePayload } from '../lib/message-payload';
import { useUpdateMessage } from './use-chat-mutations';
import { useStoredMessage } from './use-chat-queries';
import type { ContextSend } from './use-context-send';
import { useTypingNotice } from './use-typing-notice';

/** What is answered or edited. An edit has a text of its own; that of an answer is the draft. */
interface Target {
  readonly message: MessageItem;
  readonly text?: string | undefined;
}

const isEdit = ({ text }: Target) => text !== undefined;
const unsavedOf = ({ message, text }: Target) => (text === message.content ? '' : text);

/** What is half written waits below what is chosen next, and comes back after it. */
function withTarget(targets: readonly Target[], next: Target): readonly Target[] {
  const isNext = (each: Target) =>
    each.message.id === next.message.id && isEdit(each) === isEdit(next);
  const waiting = targets.filter(
    (each) => !isNext(each) && (isEdit(each) ? unsavedOf(each) : isEdit(next)),
  );
  return [...waiting, targets.find(isNext) ?? next];
}

/** The composer's text. An edit has a text of its own, so the draft is still there afterwards. */
export function useComposer(
  conversationId: string,
  candidates: readonly MentionCandidate[],
  { sendContextMessage, isSending, stagedReference }: ContextSend,
) {
  const [draft, setDraft] = useState('');
  const [targets, setTargets] = useState<readonly Target[]>([]);
  const target = targets.at(-1);
  const editing = target && isEdit(target) ? target.message : null;
  const answered = targets.find((each) => !isEdit(each))?.message ?? null;
  const replyingTo = editing ? null : answered;
  const update = useUpdateMessage(conversationId);
  const typing = useTypingNotice(conversationId);
  const text = target?.text ?? draft;
  const content = text.trim();
  const canSubmit = content !== '' && !update.isPending;

  // Several conversations are open at once: what was chosen in this one is taken over from the store.
  useEffect(
    () =>
      useChatStore.subscribe(({ replyingTo, editingMessage }) => {
        const message = editingMessage ?? replyingTo;
        if (message?.conversationId !== conversationId) return;
        // The list moves up, and other messages' actions come under the pointer.
        ignoreRestOfDoubleClick();
        useChatStore.setState({ replyingTo: null, editingMessage: null });
        setTargets((all) => withTarget(all, { message, text: editingMessage?.content }));
      }),
    [conversationId],
  );
  const cancel = () => setTargets(targets.slice(0, -1));

  // The same conversation may be open in a third window, where other words are being written.
  const place = `${useContext(EditorTabContext)} ${conversationId}`;
  const unsent = [draft.trim(), ...targets.map(unsavedOf)].filter(Boolean).join('\n\n');
  const { data: stored, isFetching } = useStoredMessage(conversationId, target?.message.id ?? null);
  const isTargetGone = stored === null;
  // Its author may have edited it on the phone since it was chosen.
  const isOutdated = !isFetching && target && stored && stored.content !== target.message.content;
  if (isOutdated && (!editing || text === editing.content))
    setTargets([
      ...targets.slice(0, -1),
      { message: stored, text: editing ? stored.content : undefined },
    ]);
  const leave = useEffectEvent((gone: Target) => {
    const words = unsavedOf(gone);
    // As a draft, the Enter that was to save them would send them anew.
    if (words) offerWords((t) => t('chat.composer.goneWhileEditing'), words);
    cancel();
  });
  useEffect(() => {
    if (target && isTargetGone) leave(target);
  }, [target, isTargetGone]);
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
