/*
 * Wraps the page and lays a dialog over it when a newer version is known. The version last put off
 * is compared with the one on offer, so putting one off does not silence the next.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Dialog } from '@/components/ui/dialog';
import { InstallUpdateButton } from '@/features/settings/components/install-update-button';
import { noticeVersion } from '@/features/settings/lib/update-offer';
import { useUpdateStatus } from '@/hooks/use-update-status';
import { trackUsage } from '@/lib/usage/reporting';

/** Reminds the user of each newer version once, over whatever the window shows. */
export function UpdateNotice({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const status = useUpdateStatus();
  const version = noticeVersion(status);
  const [dismissed, setDismissed] = useState<string | null>(null);
  // After 2.1.0 was put off, `dismissed` equals `version` and the dialog stays shut; once 2.2.0 is
  // offered they differ and it opens again.
  const isOpen = version !== null && version !== dismissed;

  // A ref, since noting the report must not cause another render. If the version vanishes and the
  // same one returns, the dialog is not counted as shown twice.
  const reported = useRef<string>(null);
  useEffect(() => {
    if (!isOpen || reported.current === version) return;
    reported.current = version;
    trackUsage('update_prompt', { action: 'shown' });
  }, [isOpen, version]);

  const later = () => {
    trackUsage('update_prompt', { action: 'later' });
    // Kept in component state only, so a reload of the page brings the reminder back.
    setDismissed(version);
  };
  return (
    <>
      {children}
      <Dialog
        open={isOpen}
        onClose={later}
        title={t('settings.about.updateNoticeTitle')}
        footer={
          <>
            <Button variant="ghost" size="sm" onClick={later}>
              {t('settings.about.later')}
            </Button>
            {status && <InstallUpdateButton status={status} variant="primary" />}
          </>
        }
      >
        <p className="text-foreground-muted">
          {t('settings.about.updateNoticeMessage', { version })}
        </p>
      </Dialog>
    </>
  );
}
