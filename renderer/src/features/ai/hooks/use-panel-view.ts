import type { AiChatView } from '@shared/ai/chat-view';
import { useState } from 'react';
import { useEditorDirtyFlags } from '@/lib/editors/editor-registry';
import { useViewActive } from '@/lib/query/view-activity';
import { useActiveTab } from '@/stores/layout-store';
import { useAiChatStore } from '../lib/chat-store';
import { aiChatView, aiChatViewDetailsKey, withViewDetails } from '../lib/chat-view';

/**
 * What the trainer is looking at; the same object until it really changes. A hidden panel keeps its
 * last view, so switching tabs behind it costs no request.
 */
export function usePanelView(actorScope: string, given: AiChatView | undefined): AiChatView {
  const tab = useActiveTab();
  const host = given ?? aiChatView(tab);
  const key = aiChatViewDetailsKey(actorScope, host);
  const details = useAiChatStore(({ views }) => views.get(key)?.details);
  const hasDraft = useEditorDirtyFlags(({ tabs }) => tabs[host.tabId] === true);
  const current = withViewDetails({ ...host, dirty: host.dirty || hasDraft }, details);

  const [view, setView] = useState(current);
  if (useViewActive() && JSON.stringify(view) !== JSON.stringify(current)) setView(current);
  return view;
}
