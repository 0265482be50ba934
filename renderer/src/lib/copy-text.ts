import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { showSuccessToast } from './feedback';

/** Says itself how it went; resolves to whether the text is in the clipboard. */
export const copyText = (text: string): Promise<boolean> =>
  navigator.clipboard.writeText(text).then(
    () => {
      showSuccessToast(i18n.t('common.copied'));
      return true;
    },
    () => {
      toast.error(i18n.t('common.copyFailed'));
      return false;
    },
  );
