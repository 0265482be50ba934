import { toast } from 'sonner';
import { friendlyError } from './friendly-error';

/** The same failure many times over, as when the connection drops, stays one toast. */
export function showErrorToast(error: unknown): void {
  const sentence = friendlyError(error);
  toast.error(sentence, { id: `err:${sentence}` });
}

export function showSuccessToast(message: string): void {
  toast.success(message, { id: `ok:${message}` });
}
