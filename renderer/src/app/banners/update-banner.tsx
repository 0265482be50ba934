/*
 * Draws a strip that tells of a newer version and offers to install it. The update status decides
 * both whether there is anything to show and how the message is worded.
 */
import { useTranslation } from 'react-i18next';
import { InstallUpdateButton } from '@/features/settings/components/install-update-button';
import { noticeVersion, updateMessage } from '@/features/settings/lib/update-offer';
import { useUpdateStatus } from '@/hooks/use-update-status';
import { BannerStrip } from './banner-strip';

/** Stays for as long as a newer version waits. */
export function UpdateBanner() {
  const { t } = useTranslation();
  const status = useUpdateStatus();
  const version = noticeVersion(status);
  // Both are tested because `noticeVersion` also accepts a missing status, while the message and
  // the button below need a real one.
  if (!status || !version) return null;
  const message = updateMessage(status, version, t);
  return (
    <BannerStrip
      icon="download"
      tone="info"
      action={<InstallUpdateButton status={status} variant="secondary" />}
    >
      <strong className="mr-2 font-medium">{t('settings.about.updateNoticeTitle')}</strong>
      <span title={message} className="figures text-foreground-muted">
        {message}
      </span>
    </BannerStrip>
  );
}
