import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { copyText } from './copy-text';

/**
 * Shows words that can no longer be saved to whoever has written them. They stay until they are
 * copied or put away, after which `onDone` is called. Offers with the same `key` are one.
 */
export function offerWords(notice: string, words: string, onDone?: () => void, key?: string): void {
  const id = toast.error(notice, {
    ...(key && { id: key }),
    // Of a whole plan there is only the record, which nobody reads in a message.
    description: words.startsWith('{') ? undefined : words,
    duration: Number.POSITIVE_INFINITY,
    classNames: { description: 'line-clamp-6 whitespace-pre-wrap wrap-anywhere' },
    onDismiss: onDone,
    action: {
      label: i18n.t('common.copy'),
      onClick(event) {
        // Copying may fail.
        event.preventDefault();
        void copyText(words).then((isCopied) => isCopied && toast.dismiss(id));
      },
    },
  });
}
