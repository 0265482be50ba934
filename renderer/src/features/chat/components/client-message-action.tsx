/*
 * Opens a chat tab with one client, either on a press or for a request id passed in by the caller;
 * both go through `open`. The wrapper builds a React key from the actor's scope and the client id,
 * so a change of either mounts a new button with no old error and no remembered request. `open`
 * asks for the conversation, refreshes the list and then opens the tab.
 */
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useSentence } from '@/hooks/use-sentence';
import { friendlyError } from '@/lib/friendly-error';
import { ipc, unwrap } from '@/lib/ipc';
import { useQueryClient } from '@/lib/query/view-query';
import { useAttempt } from '../hooks/use-attempt';
import { useChatClients } from '../hooks/use-chat-queries';
import { openConversation } from '../lib/chat-tabs';
import { refreshConversationList } from '../lib/refresh-conversation-list';

interface ClientMessageActionProps {
  clientId: string;
  clientName: string;
  /** Each new one opens the chat once, as a press would. */
  requestId?: string;
}

/** Opens the direct chat with a client. A request or a failure ends with its actor and client. */
export const ClientMessageAction = (props: ClientMessageActionProps) => (
  <MessageButton key={`${useActorScope()}${props.clientId}`} {...props} />
);

function MessageButton({ clientId, clientName, requestId }: ClientMessageActionProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const {
    clients: [contact],
    isLoading,
    error: contactError,
  } = useChatClients(clientId);
  const [error, sayError] = useSentence();
  const attempt = useAttempt((failure) => sayError((t) => friendlyError(failure, t)));
  const handledRequest = useRef<string>(undefined);

  const open = () =>
    attempt.run(async (guard) => {
      sayError();
      const conversation = unwrap(await guard(ipc.chat.createOrGetDirect(clientId)));
      // Stops here rather than opening a tab under a blank id; the error ends the attempt.
      if (!conversation?.id?.trim()) throw new Error('The conversation has no id');
      // Not awaited, so the tab opens without waiting for the list.
      void refreshConversationList(cache);
      // `||` rather than `??`, so an empty contact name falls back to the given one too.
      openConversation(conversation.id, contact?.name || clientName);
    });

  // Has no dependency list and so looks again after each render: a request that comes before the
  // contact is loaded, or during a running attempt, waits instead of being lost.
  useEffect(() => {
    if (!requestId || requestId === handledRequest.current || !contact || attempt.isRunning) return;
    // Noted before the attempt begins, so that the renders it causes don't start it again. A
    // failed request isn't repeated either; that takes a new id or a press.
    handledRequest.current = requestId;
    void open();
  });

  // Without the list, the server decides whether the client may be written to.
  if (!contact && !isLoading && !contactError) return null;
  // From here on a known contact or a failed read enables the button, and a read still running
  // shows it disabled.
  return (
    <div className="flex flex-col items-end">
      <Button
        type="button"
        variant="secondary"
        size="sm"
        data-coach-tour="client-message"
        disabled={!contact && !contactError}
        loading={attempt.isRunning}
        onClick={open}
      >
        <UIcon name="chat" size={14} />
        {t('clients.workspace.writeMessage')}
      </Button>
      {error && (
        <p role="alert" className="max-w-60 text-2xs text-danger-ink">
          {error}
        </p>
      )}
    </div>
  );
}
