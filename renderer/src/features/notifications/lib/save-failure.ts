import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { dlog } from '@/lib/data-logger';

export function reportSaveFailure(
  error: unknown,
  text: 'saveFailed' | 'companyDefaultsForbidden' = 'saveFailed',
): void {
  dlog.error('[NotificationSettings]', 'save failed', error);
  toast.error(i18n.t(`settings.notifications.${text}`), { id: text });
}
