/*
 * Copies a text to the clipboard without making the caller wait, and shows either outcome as a
 * toast.
 */
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { showSuccessToast } from '@/lib/feedback';

export const copyForAssistant = (text: string): void =>
  void navigator.clipboard.writeText(text).then(
    () => showSuccessToast(i18n.t('ai.copied')),
    () => toast.error(i18n.t('ai.copyFailed')),
  );
