/*
 * Builds the root of a window page and picks its content from the boot phase and the sign-in
 * state. App wraps AppInner in the query client, the update notice and an error boundary; AppInner
 * reads both states, runs the window-wide hooks and passes the states on to WindowContent. The
 * start function serves both as the retry after a boot error and as the callback after a login, so
 * both lead back into the boot.
 */
import type { UsageScreen } from '@shared/usage/screens';
import { useTranslation } from 'react-i18next';
import { ErrorBoundary } from '@/components/error-boundary';
import { Toaster } from '@/components/ui/toaster';
import { ChatRuntime } from '@/features/chat/components/chat-runtime';
import { friendlyError } from '@/lib/friendly-error';
import { type QueryClient, QueryClientProvider } from '@/lib/query/view-query';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { useAuthStore } from '@/stores/auth-store';
import { UpdateNotice } from './banners/update-notice';
import type { Boot, BootState } from './boot';
import { BootError, BootSplash, BrokenWindow } from './boot-screens';
import type { BootPhase } from './bootstrap';
import { DetachedShell } from './detached/detached-shell';
import { DwellTimeTracker } from './dwell-time/dwell-time-tracker';
import { EditorCloseRecoveryDialog } from './editor-close-recovery-dialog';
import { AppShell } from './shell/app-shell';
import { LoginPage } from './sign-in/login-page';
import { TimezoneReconciler } from './timezone/timezone-reconciler';
import { UsageScreenReporter } from './usage-screen-reporter';
import { useLogoutEditorSave } from './use-logout-editor-save';
import { usePendingCountPoll } from './use-pending-count-poll';
import { useSaveBeforeClose } from './use-save-before-close';
import { useTypedWords } from './use-typed-words';

/**
 * Read once when the module loads, so later renders all see the same mode.
 */
const windowMode = getWindowMode();

/** The root of every window page. */
export const App = ({ cache, boot }: { cache: QueryClient; boot: Boot }) => (
  <QueryClientProvider client={cache}>
    <UpdateNotice>
      <ErrorBoundary fallback={<BrokenWindow />}>
        <AppInner {...boot} />
      </ErrorBoundary>
      <EditorCloseRecoveryDialog />
      <Toaster />
    </UpdateNotice>
  </QueryClientProvider>
);

/** Decides what the window shows. */
function AppInner({ useBoot, start }: Boot) {
  // The hook arrives as a prop, so it must stay the same function between renders.
  const boot = useBoot();
  const isAuthenticated = useAuthStore((state) => state.isAuthenticated);
  // The phase alone isn't enough: it can be ready while the store says signed out.
  const isSignedIn = boot.phase === 'ready' && isAuthenticated;
  usePendingCountPoll(isSignedIn);
  useTypedWords(isSignedIn);
  useLogoutEditorSave();
  useSaveBeforeClose();

  return (
    <>
      <UsageScreenReporter bootScreen={bootScreenOf(boot.phase, isAuthenticated)} />
      <WindowContent {...boot} start={start} isAuthenticated={isAuthenticated} />
    </>
  );
}

/**
 * Mirrors the choice in WindowContent: a ready phase without a sign-in counts as 'auth', because
 * the login page is shown then. Undefined means that the shell is on screen and the boot has no
 * screen of its own to report.
 */
function bootScreenOf(phase: BootPhase, isAuthenticated: boolean): UsageScreen | undefined {
  if (phase === 'syncing') return 'initial_sync';
  if (phase === 'checking' || phase === 'error') return 'other';
  return phase === 'ready' && isAuthenticated ? undefined : 'auth';
}

function WindowContent({
  phase,
  error,
  start,
  isAuthenticated,
}: BootState & Pick<Boot, 'start'> & { isAuthenticated: boolean }) {
  const { t } = useTranslation();
  if (phase === 'checking' || phase === 'syncing') return <BootSplash phase={phase} />;
  if (phase === 'error') return <BootError message={friendlyError(error, t)} onRetry={start} />;
  // Also catches a ready phase with a signed-out store, so the shells below mount only for a
  // signed-in user.
  if (phase === 'unauthenticated' || !isAuthenticated) return <LoginPage onSuccess={start} />;
  return (
    <>
      <ChatRuntime />
      <DwellTimeTracker />
      {!windowMode.isDetached && <TimezoneReconciler />}
      {windowMode.isDetached ? <DetachedShell mode={windowMode} /> : <AppShell />}
    </>
  );
}
