/*
 * Shows one thread as a scrolling log, with a button that leads to its proposals and a line with
 * its cost below the messages. The parts appear only when the thread has them; an empty thread
 * shows a hint that depends on whether a client is known.
 */
import { MICRO_EUR_PER_EUR } from '@shared/ai/chat-vocabulary';
import { formatExactly } from '@shared/text/format-number';
import { memo, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import type { AiChatThread } from '../../lib/chat-store';
import { openAiPage } from '../../lib/open-ai-page';
import { AiChatMessage } from './ai-chat-message';

/**
 * Leaving out the draft matters because memo compares the props one by one: a thread whose
 * messages, usage and proposalIds keep their identity isn't rendered again.
 */
interface ChatLogProps extends Omit<AiChatThread, 'draft'> {
  readonly clientId: string | undefined;
}

/** Takes no draft, so that typing doesn't render the conversation again. */
export const ChatLog = memo(function ChatLog(props: ChatLogProps) {
  const { messages, usage, proposalIds, clientId } = props;
  const { t, i18n } = useTranslation();
  const log = useRef<HTMLDivElement>(null);
  // Depends on the array's identity, so a thread must get a new array when messages are added; one
  // changed in place would not scroll.
  useEffect(() => {
    // Jumps to the end after the new messages are in the DOM, when scrollHeight already includes
    // them. An empty log has only its hint and stays at the top.
    if (log.current && messages.length > 0) log.current.scrollTop = log.current.scrollHeight;
  }, [messages]);

  return (
    <div
      ref={log}
      role="log"
      aria-label={t('aiChat.conversation')}
      className="min-h-24 flex-1 space-y-3 overflow-y-auto px-4 py-3"
    >
      {messages.length === 0 && (
        <p className="text-foreground-muted">
          {t(clientId ? 'aiChat.empty' : 'aiChat.emptyWithoutClient')}
        </p>
      )}
      {messages.map(({ role, text }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a message holds no state
        <div key={index}>
          {role === 'assistant' ? (
            <AiChatMessage text={text} />
          ) : (
            <p className="wrap-anywhere ml-auto w-fit whitespace-break-spaces rounded-card bg-surface-2 px-3 py-2">
              {text}
            </p>
          )}
        </div>
      ))}
      {proposalIds.length > 0 && (
        <Button variant="secondary" size="sm" onClick={() => openAiPage(clientId)}>
          {t('aiChat.reviewProposals', { count: proposalIds.length })}
        </Button>
      )}
      {usage && (
        <p className="text-2xs text-foreground-subtle">
          {t('aiChat.cost', {
            euros: formatExactly(usage.costMicroEur / MICRO_EUR_PER_EUR, 3, i18n.language),
          })}
        </p>
      )}
    </div>
  );
});
