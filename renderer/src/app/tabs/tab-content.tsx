import { memo, useMemo } from 'react';
import { ErrorBoundary } from '@/components/error-boundary';
import { AiChatEditorContext } from '@/features/ai/hooks/use-ai-chat-view-details';
import { aiChatView } from '@/features/ai/lib/chat-view';
import { ClientAccess } from '@/features/clients/components/workspace/client-access';
import { PAGE_COMPONENTS } from '@/features/registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { TabQueries } from '@/lib/query/tab-queries';
import type { Tab } from '@/lib/tabs/tab';
import { SHELL_PAGES } from './shell-pages';
import { TabPlaceholder } from './tab-placeholder';

/** The page of one tab, in any window. A page that throws takes no other tab with it. */
export const TabContent = memo(function TabContent({ tab }: { tab: Tab }) {
  const { id, type, params } = tab;
  const view = useMemo(() => aiChatView({ id, type, params }), [id, type, params]);
  return (
    <EditorTabContext value={id}>
      <AiChatEditorContext value={view}>
        <ErrorBoundary>
          <TabQueries>
            <TabPage tab={tab} />
          </TabQueries>
        </ErrorBoundary>
      </AiChatEditorContext>
    </EditorTabContext>
  );
});

function TabPage({ tab }: { tab: Tab }) {
  const ShellPage = SHELL_PAGES.get(tab.type);
  if (ShellPage) return <ShellPage tab={tab} />;
  const Page = PAGE_COMPONENTS[tab.type];
  if (!Page) return <TabPlaceholder tab={tab} />;
  const page = <Page params={tab.params} />;
  // Answers name whose they are as `userId`.
  const { userId, clientId = userId, contractId, clientContractId } = tab.params;
  // The workspace itself says what is left of a client.
  if (!clientId || tab.type === 'client-detail') return page;
  return (
    <ClientAccess clientId={clientId} planContractId={contractId ?? clientContractId}>
      {page}
    </ClientAccess>
  );
}
