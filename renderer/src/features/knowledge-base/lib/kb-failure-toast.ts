import { toast } from 'sonner';
import { i18n } from '@/i18n';

export function showKBFailure(reason: unknown): void {
  toast.error(i18n.t('kb.toast.failed', { reason: String(reason) }));
}
