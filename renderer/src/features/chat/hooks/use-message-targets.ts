import { useEffect, useEffectEvent, useState } from 'react';
import type { MessageItem } from '@/lib/chat/view-models';
import { ignoreRestOfDoubleClick } from '@/lib/input/double-click';
import { useChatStore } from '@/stores/chat-store';
import { offerWords } from '@/stores/unsaved-words';
import { useStoredMessage } from './use-chat-queries';

/** What is answered or edited. An edit has a text of its own; that of an answer is the draft. */
interface Target {
  readonly message: MessageItem;
  readonly text?: string | undefined;
}

export const isEdit = ({ text }: Target) => text !== undefined;
export const unsavedOf = ({ message, text }: Target) => (text === message.content ? '' : text);

/** What is half written waits below what is chosen next, and comes back after it. */
function withTarget(targets: readonly Target[], next: Target): readonly Target[] {
  const isNext = (each: Target) =>
    each.message.id === next.message.id && isEdit(each) === isEdit(next);
  const waiting = targets.filter(
    (each) => !isNext(each) && (isEdit(each) ? unsavedOf(each) : isEdit(next)),
  );
  return [...waiting, targets.find(isNext) ?? next];
}

/** The messages that are answered or edited in a conversation, as they are by now. The last one is shown. */
export function useMessageTargets(conversationId: string) {
  const [targets, setTargets] = useState<readonly Target[]>([]);
  const target = targets.at(-1);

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

  const { data: stored, isFetching } = useStoredMessage(conversationId, target?.message.id ?? null);
  const isGone = stored === null;
  // Its author may have edited it on the phone since it was chosen.
  const isOutdated = !isFetching && target && stored && stored.content !== target.message.content;
  if (isOutdated && (!isEdit(target) || target.text === target.message.content))
    setTargets([
      ...targets.slice(0, -1),
      { message: stored, text: isEdit(target) ? stored.content : undefined },
    ]);
  const leave = useEffectEvent((gone: Target) => {
    const words = unsavedOf(gone);
    // As a draft, the Enter that was to save them would send them anew.
    if (words) offerWords((t) => t('chat.composer.goneWhileEditing'), words);
    setTargets(targets.slice(0, -1));
  });
  useEffect(() => {
    if (target && isGone) leave(target);
  }, [target, isGone]);

  return [targets, setTargets] as const;
}
