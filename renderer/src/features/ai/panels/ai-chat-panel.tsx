/*
 * Renders the AI chat for whatever view is open. Control passes through gates first: the
 * availability constant, then permission and sign-in, and only then the content with its queries.
 * The content derives one thread key from the actor scope and the view, and uses it to read the
 * thread, store the draft and run turns. A separate status query decides whether the composer may
 * send, and one account refresh serves both the turn hook and the retry button.
 */
import { AI_AVAILABILITY } from '@shared/ai/availability';
import type { AiChatStatus } from '@shared/ai/chat';
import type { AiChatView } from '@shared/ai/chat-view';
import { displayNameOf } from '@shared/people/display-name';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui/error-state';
import { aiChatErrorCode, callAiChat } from '@/lib/ipc/ai';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQuery, useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { AiClientButton } from '../components/ai-client-button';
import { AiDisabled } from '../components/ai-disabled';
import { AiChatAccount } from '../components/chat/ai-chat-account';
import { ChatComposer } from '../components/chat/chat-composer';
import { ChatLog } from '../components/chat/chat-log';
import { useAiChatAllowed } from '../hooks/use-ai-chat-allowed';
import { useChatTurn } from '../hooks/use-chat-turn';
import { usePanelView } from '../hooks/use-panel-view';
import { aiChatActorScope, EMPTY_THREAD, useAiChatStore } from '../lib/chat-store';
import { accountReasonKey, chatStateKey } from '../lib/chat-texts';
import { aiChatViewDetailsKey } from '../lib/chat-view';

/**
 * The view may be left out here; `usePanelView` settles on one, and everything below it reads that
 * result instead of the prop.
 */
interface PanelProps {
  readonly view?: AiChatView | undefined;
}

/** The chat about whatever the trainer is looking at. */
export const AiChatPanel = ({ view }: PanelProps) =>
  AI_AVAILABILITY.chat ? (
    <EnabledAiChatPanel view={view} />
  ) : (
    <div className="px-4">
      <AiDisabled />
    </div>
  );

/**
 * `useAiChatAllowed()` has to stay the first operand of the `||`: it is a hook, and behind
 * `!isSignedIn` it would be skipped on some renders, which breaks React's hook order.
 */
function EnabledAiChatPanel({ view }: PanelProps) {
  const actorScope = useAuthStore(aiChatActorScope);
  const isSignedIn = useAuthStore(({ userId, companyId }) => Boolean(userId && companyId));
  if (!useAiChatAllowed() || !isSignedIn) return null;
  // The key remounts the content when the actor changes, so no local state of one account carries
  // over to the next.
  return <ChatPanelContent key={actorScope} actorScope={actorScope} view={view} />;
}

function ChatPanelContent({ actorScope, view: given }: PanelProps & { actorScope: string }) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const status = useQuery({
    queryKey: queryKeys.aiChat.status(actorScope),
    queryFn: () => callAiChat((chat) => chat.status()),
    staleTime: 0,
    meta: { background: true },
  });
  // Refreshes the reads under this actor's whole chat key, not just the status.
  const readAccount = () => void refreshReads(cache, [queryKeys.aiChat.all(actorScope)]);
  const view = usePanelView(actorScope, given);
  const threadKey = aiChatViewDetailsKey(actorScope, view);
  // The draft is split off because the composer takes it, while the rest is spread into the log.
  // The shared `EMPTY_THREAD` matters: a new object made inside the selector would look like a
  // changed state on each read.
  const { draft, ...thread } = useAiChatStore(
    ({ threads }) => threads.get(threadKey) ?? EMPTY_THREAD,
  );
  const turn = useChatTurn(view, threadKey, readAccount);
  // A failed refetch can leave earlier data beside the error, so a cached `ready` alone is not
  // enough to allow sending.
  const isReady = !status.error && status.data?.status === 'ready';

  return (
    <div className="flex h-full min-h-0 flex-1 flex-col">
      <ViewHeader view={view} />
      <ChatLog {...thread} clientId={view.contractId && view.clientId} />
      <div className="space-y-2 border-hairline border-t px-4 pt-3">
        {view.dirty && <p className="text-2xs text-foreground-muted">{t('aiChat.unsaved')}</p>}
        {status.error ? (
          <ErrorState
            variant="compact"
            message={t(chatStateKey(aiChatErrorCode(status.error)))}
            onRetry={readAccount}
            retryDisabled={status.isFetching}
          />
        ) : (
          status.data && <NotReady status={status.data} />
        )}
        {isReady && turn.errorCode && (
          <p role="alert" className="rounded-control bg-warning-surface px-3 py-2">
            {t(chatStateKey(turn.errorCode))}
          </p>
        )}
        <ChatComposer
          view={view}
          draft={draft}
          isReady={isReady}
          isPending={turn.isPending}
          onDraft={(text) => useAiChatStore.getState().setDraft(threadKey, text)}
          onSend={() => void turn.send()}
          onCancel={turn.cancel}
        />
        <AiChatAccount actorScope={actorScope} />
      </div>
    </div>
  );
}

/**
 * Joins the client's name and the kind of view, as in "Kim Lee · Workout plan". A `client` view
 * shows the name alone, and falls back to the label "Client" while the lookup store has no such
 * profile.
 */
function ViewHeader({ view: { kind, clientId } }: { view: AiChatView }) {
  const { t } = useTranslation();
  const client = useLookupStore(({ profiles }) => profiles.get(clientId ?? ''));
  const name = client && displayNameOf(client);
  const title = [name, (kind !== 'client' || !name) && t(`aiChat.views.${kind}`)]
    .filter(Boolean)
    .join(' · ');
  return (
    <div className="flex h-10 shrink-0 items-center justify-between gap-2 pr-2 pl-4">
      <span title={title} className="truncate font-medium">
        {title}
      </span>
      <AiClientButton clientId={clientId} />
    </div>
  );
}

/**
 * Without a reason one general line appears; with a reason the first line names the state and the
 * second the text for that same reason.
 */
function NotReady({ status: { status, reason } }: { status: AiChatStatus }) {
  const { t } = useTranslation();
  if (status === 'ready') return null;
  return (
    <div role="status" className="rounded-control bg-warning-surface px-3 py-2">
      <p className="font-medium">{t(reason ? accountReasonKey(reason) : 'aiChat.notConfigured')}</p>
      {reason && <p>{t(chatStateKey(reason))}</p>}
    </div>
  );
}
