/*
 * Shows a fixed notice under the revenue heading that the report is unavailable; it reads no data
 * and keeps no state, so the translated texts are all that can vary.
 */
import { useTranslation } from 'react-i18next';
import { ReportPage } from '@/components/report/report-layout';
import { NoticeState } from '@/components/ui/notice-state';
import { UIcon } from '@/components/ui/uicon';

export function RevenuePage() {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.revenue' });
  return (
    <ReportPage title={t('title')} subtitle={t('subtitle')}>
      <NoticeState
        icon={<UIcon name="dollar-sign" size={40} />}
        title={t('unavailableTitle')}
        description={t('unavailableDesc')}
        className="h-full justify-center"
      />
    </ReportPage>
  );
}
