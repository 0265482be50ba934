/*
 * Runs one chat turn at a time for a thread: it takes the draft from the store, gets the bound
 * context, sends, and appends the exchange. The turn object in the running ref is the token for
 * all of this. Whoever ends a turn replaces or clears it, and after each await the code compares
 * identities before it touches the thread or the state.
 */
import type { AiChatView } from '@shared/ai/chat-view';
import { useCallback, useEffect, useRef, useState } from 'react';
import { i18n } from '@/i18n';
import { aiChatErrorCode, callAiChat, cancelAiChat, onAiEvent } from '@/lib/ipc/ai';
import { onConsentWithdrawn } from '@/lib/query/consent-reset';
import { trackUsage } from '@/lib/usage/reporting';
import { EMPTY_THREAD, useAiChatStore } from '../lib/chat-store';
import { aiChatContextUsage, aiChatResultUsage } from '../lib/chat-usage';
import { useChatBinding } from './use-chat-binding';

/**
 * The id is missing until the binding resolves. That tells drop whether there is anything to
 * cancel, and the catch below whether binding or sending failed.
 */
interface Turn {
  contextId?: string;
}

/** Sends the thread's draft. A reply counts only while its turn is still the running one. */
export function useChatTurn(view: AiChatView, threadKey: string, onFailure: () => void) {
  // A ref, since it must change at once: a second send before the next render already sees the
  // first one's turn.
  const running = useRef<Turn | null>(null);
  const [isPending, setPending] = useState(false);
  const { bind, context, errorCode: bindingError } = useChatBinding(view, isPending);
  const [turnError, setTurnError] = useState<string | null>(null);

  // Ends the turn on this side at once, without waiting for the main process. It also serves as
  // the effect's cleanup, so a turn ends when the thread changes or the component unmounts.
  const drop = useCallback(() => {
    if (running.current?.contextId) cancelAiChat(running.current.contextId);
    running.current = null;
    setPending(false);
    setTurnError(null);
  }, []);

  /** Cancelling also forgets the binding in the main process. */
  const cancel = useCallback(() => {
    drop();
    void bind();
  }, [drop, bind]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a turn ends with its thread
  useEffect(() => drop, [drop, threadKey]);

  useEffect(
    () =>
      onAiEvent('onAiChatInvalidated', () => {
        // Empties every thread, not just the one on view, before the running turn is ended.
        useAiChatStore.setState({ threads: new Map() });
        cancel();
      }),
    [cancel],
  );

  useEffect(
    () =>
      onConsentWithdrawn((clientId) => clientId === view.clientId && running.current && cancel()),
    [cancel, view.clientId],
  );

  /** Returns the code of the failure, if there was one. */
  async function run(turn: Turn, text: string): Promise<string | undefined> {
    // The history is taken before anything is appended, so it lacks the new text, which is sent
    // separately.
    const { threads, append, setDraft } = useAiChatStore.getState();
    const history = threads.get(threadKey)?.messages ?? [];
    try {
      const { id: contextId } = await context();
      // The turn may have been cancelled while the binding was awaited; then nothing is sent.
      if (running.current !== turn) return 'cancelled';
      turn.contextId = contextId;
      const reply = await callAiChat((chat) =>
        chat.send({ contextId, text, history, language: i18n.language }),
      );
      if (running.current !== turn) return 'cancelled';
      const exchange = [
        { role: 'user', text },
        { role: 'assistant', text: reply.text },
      ] as const;
      // Question and reply are stored together, and only now is the draft cleared. A turn that
      // fails or is cancelled thus leaves the thread as it was and the text in the field.
      append(threadKey, exchange, reply.usage, reply.proposalIds);
      setDraft(threadKey, '');
      return undefined;
    } catch (error) {
      if (running.current !== turn) return 'cancelled';
      const code = aiChatErrorCode(error);
      // Without a context the binding failed, and shows that itself.
      if (turn.contextId) setTurnError(code);
      // Binds anew for the next attempt; the failed message isn't sent again by itself.
      if (code === 'context_expired') void bind();
      onFailure();
      return code;
    }
  }

  async function send(): Promise<void> {
    const text = (useAiChatStore.getState().threads.get(threadKey) ?? EMPTY_THREAD).draft.trim();
    // Set synchronously below, the ref lets only one of two quick calls through.
    if (running.current || !text) return;
    const turn: Turn = {};
    running.current = turn;
    setPending(true);
    setTurnError(null);
    // Failures of the calls come back as a code and aren't thrown, so cancelled and failed turns
    // are counted as well.
    const code = await run(turn, text);
    trackUsage('ai_chat_message', {
      context: aiChatContextUsage(view.kind),
      result: aiChatResultUsage(code),
    });
    // After a cancel, drop has already reset the state and a newer turn may be running, whose
    // pending mark must stay.
    if (running.current !== turn) return;
    running.current = null;
    setPending(false);
  }

  return { send, cancel, isPending, errorCode: turnError ?? bindingError };
}
