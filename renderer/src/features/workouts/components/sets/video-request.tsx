import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';

/** Says that the client is to film this set. */
export function VideoRequest({ className }: { className?: string }) {
  const { t } = useTranslation();
  return (
    <p className={cn('flex items-center gap-1 text-2xs text-info-ink', className)}>
      <UIcon name="video-camera" size={12} />
      {t('workouts.session.videoRequested')}
    </p>
  );
}
