import type { AiChatContext } from '@shared/ai/chat';
import type { AiChatView } from '@shared/ai/chat-view';
import { useCallback, useEffect, useRef, useState } from 'react';
import { aiChatErrorCode, callAiChat } from '@/lib/ipc/ai';

/** Keeps this window's chat in the main process bound to the view. */
export function useChatBinding(view: AiChatView) {
  const latest = useRef<Promise<AiChatContext> | null>(null);
  const [errorCode, setErrorCode] = useState<string | null>(null);

  const bind = useCallback(() => {
    const binding = callAiChat((chat) => chat.context(view));
    latest.current = binding;
    setErrorCode(null);
    binding.catch((error: unknown) => {
      if (latest.current !== binding) return;
      latest.current = null;
      setErrorCode(aiChatErrorCode(error));
    });
    return binding;
  }, [view]);

  useEffect(() => void bind(), [bind]);

  /** Tries again when the last attempt failed. */
  const context = () => latest.current ?? bind();
  return { bind, context, errorCode };
}
