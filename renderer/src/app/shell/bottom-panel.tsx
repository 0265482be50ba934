/*
 * Shows a resizable panel under the editor with the connection, the first synchronisation and the
 * changes still to be sent. The outer component reads only visibility and height from the layout
 * store, and the inner one reads the sync store, so progress of a sync does not render the frame
 * again. Dragging writes the new height to the layout store, from where it returns as the panel's
 * style.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { DOMAIN_ICONS } from '@/lib/domain-icons';
import { useLayoutStore } from '@/stores/layout-store';
import { useSyncStore } from '@/stores/sync-store';
import { ResizeHandle } from './resize-handle';

/** The state of synchronisation in full, below the page. */
export function BottomPanel() {
  const { t } = useTranslation();
  const visible = useLayoutStore((layout) => layout.bottomPanelVisible);
  // This is the height asked for, not always the one seen: the class max-h-3/5 caps the panel at
  // three fifths of its parent. In a parent 600 pixels high, a stored 480 is shown as 360.
  const height = useLayoutStore((layout) => layout.bottomPanelHeight);
  // The return has to stay below the hooks, which React needs in the same order on every render.
  // While the panel is hidden, SyncOutput is not mounted and does not listen to the sync store.
  if (!visible) return null;
  const label = t('shell.bottomPanel.output');
  return (
    <section
      aria-label={label}
      style={{ height }}
      className="relative flex max-h-3/5 shrink-0 flex-col border-hairline border-t text-2xs"
    >
      <ResizeHandle
        edge="top"
        label={t('shell.resize', { panel: label })}
        size={height}
        min={96}
        max={480}
        onResize={useLayoutStore.getState().setBottomPanelHeight}
      />
      <SyncOutput />
    </section>
  );
}

/**
 * The header gives the short form and the list the details. During a sync the header replaces the
 * connection with the syncing text, while the first line of the list goes on showing the
 * connection.
 */
function SyncOutput() {
  const { t } = useTranslation();
  const { isOnline, isSyncing, initialSyncComplete, pendingCount, unsentCount } = useSyncStore();
  // What the server refused waits for a decision, and the status bar counts it apart.
  const count = pendingCount - unsentCount;
  const connection = t(isOnline ? 'common.online' : 'common.offline');
  return (
    <>
      <header className="flex h-8 shrink-0 items-center justify-between px-4">
        <h2 className="font-semibold">{t('shell.bottomPanel.output')}</h2>
        <span className="figures text-foreground-muted">
          {isSyncing ? t('common.syncing') : connection} ·{' '}
          {t('shell.bottomPanel.pending', { count })}
        </span>
      </header>
      <ul className="selectable overflow-y-auto px-4">
        <StatusLine
          label={t('shell.bottomPanel.connectionLabel')}
          icon={isOnline ? 'cloud-tick' : 'cloud-off'}
          tone={isOnline ? 'success' : 'danger'}
        >
          {connection}
        </StatusLine>
        <StatusLine
          label={t('shell.bottomPanel.initialSyncLabel')}
          icon={initialSyncComplete ? 'check-circle' : 'clock'}
          tone={initialSyncComplete ? 'success' : 'muted'}
        >
          {t(`shell.bottomPanel.${initialSyncComplete ? 'complete' : 'pendingStatus'}`)}
        </StatusLine>
        <StatusLine label={t('shell.bottomPanel.pendingMutationsLabel')}>{count}</StatusLine>
        <StatusLine
          label={t('shell.bottomPanel.syncStatusLabel')}
          icon={isSyncing ? 'refresh' : 'circle'}
        >
          {t(`shell.bottomPanel.${isSyncing ? 'inProgress' : 'idle'}`)}
        </StatusLine>
        {count > 0 && (
          <StatusLine icon={DOMAIN_ICONS.warning} tone="warning">
            {t('shell.bottomPanel.mutationsWaiting', { count })}
          </StatusLine>
        )}
      </ul>
    </>
  );
}

/**
 * Whole class names, because Tailwind finds classes by scanning the source text and would miss
 * names put together at runtime.
 */
const TONES = {
  success: 'text-success-ink',
  warning: 'text-warning-ink',
  danger: 'text-danger-ink',
  muted: 'text-foreground-muted',
} as const;

interface StatusLineProps {
  /**
   * Without a label the first grid column stays empty but keeps its width, so the text still lines
   * up with the other lines.
   */
  label?: string;
  icon?: IconName;
  /**
   * Colours the icon alone, so it has no effect on a line without one.
   */
  tone?: keyof typeof TONES;
  children: ReactNode;
}

const StatusLine = ({ label, icon, tone = 'muted', children }: StatusLineProps) => (
  <li className="grid h-6 grid-cols-[168px_16px_1fr] items-center">
    <span className="text-foreground-muted">{label}</span>
    <span className="flex">{icon && <UIcon name={icon} size={11} className={TONES[tone]} />}</span>
    <span className="figures">{children}</span>
  </li>
);
