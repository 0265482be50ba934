import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';

/**
 * The line above a form that shows how its last save ended. It keeps its room, so nothing jumps.
 */
export function SaveNotice({ saved, failure }: { saved: boolean; failure: string | undefined }) {
  const { t } = useTranslation();
  return (
    <div className="sticky top-0 z-sticky -mb-5 flex min-h-8 items-center has-[p]:bg-surface-1">
      {failure && (
        <p role="alert" className="flex items-center gap-1.5 text-danger-ink">
          <UIcon name="alert-circle" size={14} />
          {failure}
        </p>
      )}
      {saved && (
        <p role="status" className="flex items-center gap-1.5 text-success-ink">
          <UIcon name="check-circle" size={14} />
          {t('admin.common.saved')}
        </p>
      )}
    </div>
  );
}
