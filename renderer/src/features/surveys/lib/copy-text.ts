/*
 * Copies text to the clipboard and tells the user in a toast whether the write succeeded or
 * failed.
 */
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { showSuccessToast } from '@/lib/feedback';

export const copyText = (text: string): Promise<unknown> =>
  navigator.clipboard.writeText(text).then(
    () => showSuccessToast(i18n.t('surveys.anamnese.copied')),
    () => toast.error(i18n.t('surveys.anamnese.copyFailed')),
  );
