/*
 * Turns a caught error into a translated toast, and takes `i18n` directly instead of through a
 * hook so that it can serve as a plain error callback.
 */
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { friendlyError } from '@/lib/friendly-error';

export function showKBFailure(error: unknown): void {
  toast.error(i18n.t('kb.toast.failed', { reason: friendlyError(error) }));
}
