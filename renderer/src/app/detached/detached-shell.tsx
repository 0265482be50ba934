/*
 * Frames a single tab as the whole page of its own window, with a title bar, banners, an optional
 * AI pane and a status bar. Parameters and title begin with what the window was given and are then
 * held here: the main process can send new parameters, and the tab's content can publish a new
 * title. A title change flows to the bars, the document title and the main process, so the window
 * and the tab's record elsewhere agree.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { useAiChatAllowed } from '@/features/ai/hooks/use-ai-chat-allowed';
import { aiChatView } from '@/features/ai/lib/chat-view';
import { RIGHT_SIDEBAR_COMPONENTS } from '@/features/registry';
import { useKeyboard } from '@/hooks/use-keyboard';
import { DetachedTabTitleContext } from '@/lib/editors/editor-tab-context';
import { showErrorToast } from '@/lib/feedback';
import { ipc } from '@/lib/ipc';
import { adoptTab, type Tab } from '@/lib/tabs/tab';
import type { DetachedModeInfo } from '@/lib/tabs/window-mode';
import { runErrand } from '@/stores/layout-store';
import { UnsavedWordsBanner } from '../banners/unsaved-words-banner';
import { UnsentChangesBanner } from '../banners/unsent-changes-banner';
import { AiToggle } from '../shell/ai-toggle';
import { SidePane } from '../shell/side-pane';
import { useSyncLiveness } from '../shell/use-sync-liveness';
import { TabContent } from '../tabs/tab-content';

/** The whole page of a popped-out window: its one tab, framed. */
export function DetachedShell({ mode }: { mode: DetachedModeInfo }) {
  const { t } = useTranslation();
  const { tabId: id, tabType: type } = mode;
  // The mode only supplies the first value; later changes arrive through `onTabOpen` below.
  const [params, setParams] = useState(mode.tabParams);
  const [title, setTitle] = useState(mode.title);
  useDocumentTitle(title);
  useSyncLiveness();
  useKeyboard('ctrl+w', () => void ipc.win.close().catch(showErrorToast), {
    label: 'Close Tab',
    category: 'Tabs',
  });
  // Memoised so that toggling the AI pane does not hand the content a new tab object. `dirty` and
  // `pinned` come after the spread and so override whatever `adoptTab` gives.
  const tab = useMemo(
    (): Tab => ({ ...adoptTab({ id, type, params, title }), dirty: false, pinned: false }),
    [id, type, params, title],
  );
  // Its identity changes only with `id`; as a context value, a new function at each render would
  // redraw every reader.
  const publishTitle = useCallback(
    (tabId: string, next: string) => {
      if (tabId !== id) return;
      setTitle(next);
      // At worst the tab returns to the main window under its old name.
      ipc.win.updateDetachedTabTitle(tabId, next).catch(() => {});
    },
    [id],
  );

  // Somebody opens the tab again, here or in the main window.
  useEffect(() => {
    const release = ipc.win.onTabOpen((opened) => {
      if (opened.id !== id) return;
      // Parameters are set before the errand runs, since the errand refers to the tab as it is now
      // opened.
      setParams(opened.params);
      runErrand(opened.errand, opened.params);
    });
    // Announced only after the listener is registered, so that an opening sent in response is not
    // missed.
    ipc.win.shellReady();
    return release;
  }, [id]);

  const [wantsAi, setWantsAi] = useState(false);
  // The hook stands first on purpose: behind `wantsAi &&` it would be skipped in some renders,
  // which breaks React's fixed order of hooks. The wish itself survives while the chat is not
  // allowed.
  const showsAi = useAiChatAllowed() && wantsAi;
  const AiChatPanel = RIGHT_SIDEBAR_COMPONENTS.ai;

  return (
    <div className="flex h-full flex-col">
      <DetachedTitleBar title={title} aiVisible={showsAi} toggleAi={() => setWantsAi(!wantsAi)} />
      <UnsavedWordsBanner />
      <UnsentChangesBanner />
      <div className="relative flex min-h-0 flex-1">
        <main className="isolate min-w-0 flex-1 overflow-y-auto bg-surface-1">
          <DetachedTabTitleContext value={publishTitle}>
            <TabContent tab={tab} />
          </DetachedTabTitleContext>
        </main>
        <SidePane
          side="right"
          label={t('aiChat.shortTitle')}
          visible={showsAi}
          width={320}
          onDismiss={() => setWantsAi(false)}
        >
          <FirstVisitPanel active={showsAi}>
            {() => AiChatPanel && <AiChatPanel view={aiChatView(tab)} />}
          </FirstVisitPanel>
        </SidePane>
      </div>
      <DetachedStatusBar title={title} />
    </div>
  );
}

interface DetachedTitleBarProps {
  title: string;
  aiVisible: boolean;
  toggleAi: () => void;
}

const DetachedTitleBar = ({ title, aiVisible, toggleAi }: DetachedTitleBarProps) => (
  <header className="drag-region flex h-9 shrink-0 items-center gap-3 border-hairline border-b pr-2 pl-4">
    <span className="size-2 shrink-0 rounded-[2px] bg-accent" />
    <span title={title} className="flex-1 truncate font-semibold">
      {title}
    </span>
    <AiToggle expanded={aiVisible} onToggle={toggleAi} />
  </header>
);

function DetachedStatusBar({ title }: { title: string }) {
  const { t } = useTranslation();
  return (
    <footer className="flex h-7 shrink-0 items-center gap-4 border-hairline border-t px-3 text-2xs text-foreground-muted">
      <span title={title} className="flex-1 truncate">
        {title}
      </span>
      {t('shell.detached.poppedOut')}
    </footer>
  );
}

/**
 * On a change from "A" to "B" the cleanup first puts the original title back, then the effect
 * saves it again. So `before` remains the original title and never becomes "A - …".
 */
function useDocumentTitle(title: string): void {
  useEffect(() => {
    const { appName } = BRAND_CONFIG;
    const before = document.title;
    // An empty title, or one equal to the application's name, gives the name alone instead of a
    // dangling dash or the name twice.
    document.title = title && title !== appName ? `${title} - ${appName}` : appName;
    return () => {
      document.title = before;
    };
  }, [title]);
}
