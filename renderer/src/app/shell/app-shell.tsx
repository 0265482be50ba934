/*
 * Builds the window's permanent frame and starts the listeners that live as long as it does. The
 * hooks run first, and nothing they return is used here, so they matter only for their side
 * effects. Two effects that run once on mount follow: one restores notification preferences, the
 * last one tells the main process that the shell is ready. The markup then stacks title bar,
 * banners, the row with the side panes and the editor, and the status bar, with palette, search,
 * paste dialog and tour at the end. No state is passed down as props.
 */
import { useEffect } from 'react';
import { useRehearsedPreparation } from '@/features/clients/hooks/use-workspace-preparation';
import { CoachOnboardingTour } from '@/features/help/components/coach-onboarding-tour';
import { useBannerNavigation } from '@/features/notifications/hooks/use-banner-navigation';
import { useNotificationListener } from '@/features/notifications/hooks/use-notification-listener';
import { hydrateNotificationPreferences } from '@/features/notifications/hooks/use-notification-preferences';
import { useAssignmentNotice } from '@/features/programs/hooks/use-assignment-notice';
import { useAnnotationDelivery } from '@/features/session-review/hooks/use-annotation-delivery';
import { ipc } from '@/lib/ipc';
import { PendingInvitationsBanner } from '../banners/pending-invitations-banner';
import { UnsavedWordsBanner } from '../banners/unsaved-words-banner';
import { UnsentChangesBanner } from '../banners/unsent-changes-banner';
import { UpdateBanner } from '../banners/update-banner';
import { useTabReattachListener } from '../detached/use-tab-reattach-listener';
import { CommandPalette } from '../palette/command-palette';
import { GlobalSearch } from '../search/global-search';
import { ClipboardPasteModal } from '../smart-paste/clipboard-paste-modal';
import { useClipboardPaste } from '../smart-paste/use-clipboard-paste';
import { EditorHost } from '../tabs/editor-host';
import { ActivityBar } from './activity-bar';
import { BottomPanel } from './bottom-panel';
import { RightSidebar } from './right-sidebar';
import { Sidebar } from './sidebar';
import { StatusBar } from './status-bar';
import { TitleBar } from './title-bar';
import { useGlobalShortcuts, useUndoShortcuts } from './use-global-shortcuts';
import { useNotificationGate } from './use-notification-gate';
import { useSyncLiveness } from './use-sync-liveness';

/** The main window of a signed-in account. Each part subscribes to the layout by itself. */
export function AppShell() {
  // React runs the effects of one component in the order of its hook calls. A listener hook moved
  // below the shellReady effect would subscribe only after the main process has been told it may
  // send.
  useGlobalShortcuts();
  useUndoShortcuts();
  useTabReattachListener();
  useClipboardPaste();
  useSyncLiveness();
  useAnnotationDelivery();
  useAssignmentNotice();
  useNotificationGate();
  useNotificationListener();
  useBannerNavigation();
  useRehearsedPreparation();
  // A sign-out empties the settings: what the user switched off must come back from the server.
  useEffect(() => void hydrateNotificationPreferences(), []);
  // After the effects above, which follow what the main process sends.
  useEffect(() => ipc.win.shellReady(), []);
  // The box marked relative is what the side panes are positioned against once they overlay the
  // page. They then cover the editor and the bottom panel, while the activity bar outside the box
  // stays within reach.
  return (
    <div className="flex h-full flex-col">
      <TitleBar />
      <UpdateBanner />
      <UnsavedWordsBanner />
      <UnsentChangesBanner />
      <PendingInvitationsBanner />
      <div className="flex min-h-0 flex-1">
        <ActivityBar />
        <div className="relative flex min-w-0 flex-1">
          <Sidebar />
          <div className="flex min-w-0 flex-1 flex-col">
            <EditorHost />
            <BottomPanel />
          </div>
          <RightSidebar />
        </div>
      </div>
      <StatusBar />
      <CommandPalette />
      <GlobalSearch />
      <ClipboardPasteModal />
      <CoachOnboardingTour />
    </div>
  );
}
