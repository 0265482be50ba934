/*
 * Checks the entries, sends the sign-in and reset requests to the main process and turns each
 * outcome into state for the page or a toast. Sign-in failures and refused magic links share
 * `error`; a failed reset is shown only as a toast. Nothing is sent while a checked field has a
 * problem.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { isEmailAddress } from '@/lib/email-address';
import { friendlyError } from '@/lib/friendly-error';
import { IpcError, ipc } from '@/lib/ipc';

interface FieldErrors {
  readonly email?: string | undefined;
  readonly password?: string | undefined;
}

/** The two requests of the sign-in page. Failures are phrased here, never by the server. */
export function useSignIn(onSuccess: () => void) {
  const { t } = useTranslation();
  const [fieldErrors, setFieldErrors] = useState<FieldErrors>({});
  const [error, setError] = useState<string>();
  const [isBusy, setBusy] = useState(false);
  const [isResetSent, setResetSent] = useState(false);
  // The effect returns what `onMagicLinkError` returns, which ends the subscription on unmount.
  // The listener uses only `setError`, which never changes, so subscribing once is enough.
  useEffect(
    () =>
      ipc.auth.onMagicLinkError((refusal) =>
        setError(friendlyError(new IpcError(refusal.error, refusal))),
      ),
    [],
  );

  function emailError(email: string): string | undefined {
    // An address of nothing but spaces counts as missing, not as invalid.
    if (!email.trim()) return t('auth.enterEmailFirst');
    return isEmailAddress(email.trim()) ? undefined : t('auth.emailInvalid');
  }

  async function signIn(email: string, password: string): Promise<void> {
    // Both fields are checked before returning, so an empty form shows both messages at once.
    const errors = {
      email: emailError(email),
      password: password ? undefined : t('auth.passwordRequired'),
    };
    setFieldErrors(errors);
    if (errors.email || errors.password) return;
    setBusy(true);
    setError(undefined);
    try {
      // This also starts the session; `completeLogin` after it would start a second one.
      const result = await ipc.auth.login(email, password);
      // A refusal with status 429 and an error text reaches the last branch; one without an error
      // text gets the general message, whatever its code.
      if (result.success) onSuccess();
      // Everywhere else a 401 means a missing right; here it means a wrong password.
      else if (!result.error || result.status === 401) setError(t('auth.loginFailed'));
      else setError(friendlyError(new IpcError(result.error, result)));
    } catch (failure) {
      setError(friendlyError(failure));
    } finally {
      // Runs after success, refusal and exception alike, so the button can't stay busy.
      setBusy(false);
    }
  }

  async function resetPassword(email: string): Promise<void> {
    const problem = emailError(email);
    // Replaces the whole object, so an earlier complaint about the password, not needed here,
    // disappears.
    setFieldErrors({ email: problem });
    if (problem) return;
    // A rejected call becomes `undefined` and so ends in the same toast as a refused one.
    const result = await ipc.auth.resetPassword(email.trim()).catch(() => undefined);
    if (!result?.success) return void toast.error(t('auth.resetEmailFailed'));
    setResetSent(true);
    toast.success(t('auth.resetEmailSent'));
  }

  return { fieldErrors, error, isBusy, isResetSent, signIn, resetPassword };
}
