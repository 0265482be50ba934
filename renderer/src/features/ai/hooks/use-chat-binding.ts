import type { AiChatContext } from '@shared/ai/chat';
import type { AiChatView } from '@shared/ai/chat-view';
import { useCallback, useEffect, useRef, useState } from 'react';
import { aiChatErrorCode, callAiChat } from '@/lib/ipc/ai';

/**
 * Keeps this window's chat in the main process bound to the view. Binding ends a running turn, so
 * it waits for `isBusy` when the trainer only goes on working on the same record.
 */
export function useChatBinding(view: AiChatView, isBusy: boolean) {
  const latest = useRef<Promise<AiChatContext> | null>(null);
  const boundView = useRef<AiChatView>(undefined);
  const [errorCode, setErrorCode] = useState<string | null>(null);

  const bind = useCallback(() => {
    const binding = callAiChat((chat) => chat.context(view));
    latest.current = binding;
    boundView.current = view;
    setErrorCode(null);
    binding.catch((error: unknown) => {
      if (latest.current !== binding) return;
      latest.current = null;
      setErrorCode(aiChatErrorCode(error));
    });
    return binding;
  }, [view]);

  useEffect(() => {
    if (!isBusy && boundView.current !== view) void bind();
  }, [isBusy, view, bind]);

  /** Tries again when the last attempt failed. */
  const context = () => latest.current ?? bind();
  return { bind, context, errorCode };
}
