import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';

/** For whoever can't publish the course right there. */
export function PrivateBadge() {
  const { t } = useTranslation();
  return (
    <span title={t('kb.notPublished')} className="flex">
      <Badge variant="secondary">{t('kb.private')}</Badge>
    </span>
  );
}
