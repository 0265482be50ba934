/*
 * Reminds staff to review their notification switches: a plain band takes its actions as children,
 * and a dashboard version decides whether to show it. A dismissal is kept in memory under the
 * user's id, so it doesn't outlast the running app or count for another account.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { create } from 'zustand';
import { Button } from '@/components/ui/button';
import { GlyphButton } from '@/components/ui/glyph-button';
import { UIcon } from '@/components/ui/uicon';
import { canOpenCompanyArea } from '@/features/settings/lib/settings-destinations';
import { cn } from '@/lib/cn';
import { settingsTab } from '@/lib/tabs/tab-requests';
import { onAccountReset } from '@/stores/account-reset';
import { useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import { useStaffNotificationPrefs } from '../hooks/use-staff-notification-prefs';

/** Who closed the band. Never stored: only saving the switches ends it for good. */
const useDismissedBy = create<string | undefined>(() => undefined);

// The state is a bare id, not an object, so it is replaced as a whole rather than merged.
onAccountReset(() => useDismissedBy.setState(undefined, true));

interface NotificationReviewBannerProps {
  className?: string;
  /** Actions. */
  children?: ReactNode;
}

export function NotificationReviewBanner({ className, children }: NotificationReviewBannerProps) {
  const { t } = useTranslation();
  return (
    <div role="status" className={cn('flex min-h-9 shrink-0 items-center gap-3', className)}>
      <UIcon name="bell" className="shrink-0 text-warning-ink" />
      <p className="flex-1 py-1.5">
        <b className="mr-2 font-medium">{t('settings.notifications.reviewBannerTitle')}</b>
        <span className="text-foreground-muted">
          {t('settings.notifications.reviewBannerBody')}
        </span>
      </p>
      {children}
    </div>
  );
}

export function DashboardNotificationReviewBanner() {
  const { t } = useTranslation();
  const userId = useAuthStore((auth) => auth.userId);
  const isStaff = useAuthStore(canOpenCompanyArea);
  // Undefined stands for "closed by nobody" and also matches an undefined `userId`, so nothing is
  // due before a user is known. For user `u1` the band is due until the store holds `u1`.
  const isDue = useDismissedBy() !== userId && isStaff;
  // Hooks can't be called conditionally, so the condition goes in as an argument and the early
  // return comes after.
  const { data } = useStaffNotificationPrefs(isDue);
  if (!isDue || !data?.needs_review) return null;
  return (
    <NotificationReviewBanner className="border-hairline border-b pr-3 pl-6">
      <Button
        variant="secondary"
        size="sm"
        onClick={() => openTab(settingsTab('notifications', 'settings.sidebar.notifications'))}
      >
        {t('settings.notifications.reviewBannerAction')}
      </Button>
      <GlyphButton
        icon="close"
        label={t('settings.notifications.reviewBannerDismiss')}
        onClick={() => useDismissedBy.setState(userId, true)}
      />
    </NotificationReviewBanner>
  );
}
