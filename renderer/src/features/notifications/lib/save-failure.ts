/*
 * Shows a failed save as an error toast whose id is the text's key, so repeated failures of one
 * kind share one toast.
 */
import { toast } from 'sonner';
import { i18n } from '@/i18n';

export const reportSaveFailure = (
  text: 'saveFailed' | 'companyDefaultsForbidden' = 'saveFailed',
): void => void toast.error(i18n.t(`settings.notifications.${text}`), { id: text });
