import type { ClipboardEvent } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { pastedNumber } from '@/lib/format/numbers';
import { rangeOf } from './use-thousands';

/** A number field by itself drops what it can't use, and makes one number of two copied cells. */
export function pasteNumber(event: ClipboardEvent<HTMLInputElement>): void {
  event.preventDefault();
  const number = pastedNumber(event.clipboardData.getData('text'), rangeOf(event.currentTarget));
  // The only way to insert text that Ctrl+Z takes back.
  if (number !== null) document.execCommand('insertText', false, number);
  else toast.error(i18n.t('refusal.pasted'), { id: 'pasted-number' });
}
