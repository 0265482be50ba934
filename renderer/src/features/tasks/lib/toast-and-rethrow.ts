import { showErrorToast } from '@/lib/feedback';

/** For a form's save: the user sees why it failed, and the form keeps its draft. */
export function toastAndRethrow(error: unknown): never {
  showErrorToast(error);
  throw error;
}
