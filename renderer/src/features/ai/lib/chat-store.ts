import type { AiChatUsage, AiThreadMessage } from '@shared/ai/chat';
import type { AiChatViewDetails } from '@shared/ai/chat-view';
import { MAX_DRAFT_LENGTH, MAX_THREAD_MESSAGES } from '@shared/ai/chat-vocabulary';
import { create } from 'zustand';
import { onConsentWithdrawn } from '@/lib/query/consent-reset';
import { type Identity, useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, onIdentityChange } from '@/stores/identity-change';

const MAX_THREADS = 20;

export interface AiChatThread {
  readonly draft: string;
  readonly messages: readonly AiThreadMessage[];
  /** Of the last reply, like the proposals. */
  readonly usage: AiChatUsage | null;
  readonly proposalIds: readonly string[];
}

export const EMPTY_THREAD: AiChatThread = { draft: '', messages: [], usage: null, proposalIds: [] };

interface AiChatState {
  /** By details key, the oldest first. */
  readonly threads: ReadonlyMap<string, AiChatThread>;
  readonly views: ReadonlyMap<
    string,
    { readonly lease: string; readonly details: AiChatViewDetails }
  >;
  setDraft(key: string, draft: string): void;
  append(
    key: string,
    messages: readonly AiThreadMessage[],
    usage?: AiChatUsage | null,
    proposalIds?: readonly string[],
  ): void;
  removeThread(key: string): void;
  /** Empties the conversations about a client, and keeps what the trainer was typing. */
  forgetClient(clientId: string): void;
  publish(key: string, lease: string, details: AiChatViewDetails): void;
  /** Leaves the details alone when another editor has published since. */
  unpublish(key: string, lease: string): void;
  reset(): void;
}

const without = <Value>(map: ReadonlyMap<string, Value>, key: string) =>
  [...map].filter(([other]) => other !== key);

/** The window's conversations with the AI. Never stored: they end with the window or the actor. */
export const useAiChatStore = create<AiChatState>((set, get) => ({
  threads: new Map(),
  views: new Map(),
  setDraft(key, draft) {
    const { threads } = get();
    const thread = {
      ...(threads.get(key) ?? EMPTY_THREAD),
      draft: draft.slice(0, MAX_DRAFT_LENGTH),
    };
    set({ threads: new Map(without(threads, key).slice(1 - MAX_THREADS)).set(key, thread) });
  },
  append(key, added, usage = null, proposalIds = []) {
    const { threads } = get();
    const { draft, messages: earlier } = threads.get(key) ?? EMPTY_THREAD;
    const messages = [...earlier, ...added].slice(-MAX_THREAD_MESSAGES);
    set({ threads: new Map(threads).set(key, { draft, messages, usage, proposalIds }) });
  },
  removeThread: (key) => set({ threads: new Map(without(get().threads, key)) }),
  forgetClient(clientId) {
    const threads = new Map(get().threads);
    for (const [key, { draft }] of threads) {
      if (key.includes(JSON.stringify(clientId))) threads.set(key, { ...EMPTY_THREAD, draft });
    }
    set({ threads });
  },
  publish: (key, lease, details) =>
    set({ views: new Map(get().views).set(key, { lease, details }) }),
  unpublish(key, lease) {
    const { views } = get();
    if (views.get(key)?.lease === lease) set({ views: new Map(without(views, key)) });
  },
  reset: () => set({ threads: new Map(), views: new Map() }),
}));

onIdentityChange([...ACCOUNT, 'role'], useAiChatStore.getState().reset);
// Replies quote the client's values, and would go back to the model with the next turn.
onConsentWithdrawn(useAiChatStore.getState().forgetClient);

export const aiChatActorScope = (
  { userId, companyId, role }: Partial<Identity> = useAuthStore.getState(),
): string => [userId, companyId, role].join(':');
