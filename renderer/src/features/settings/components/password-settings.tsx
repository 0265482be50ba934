/*
 * Lets the user change their password or have a reset mail sent. Submitting validates the three
 * fields first: a problem moves the focus and shows an error, otherwise `change` sends the
 * passwords. The reset is independent of the form's values and has its own busy state.
 */
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { SettingsGroup } from '@/components/settings-group';
import { Button, Input } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { showErrorToast } from '@/lib/feedback';
import { focusRefused } from '@/lib/input/focus-refused';
import { IpcError, ipc } from '@/lib/ipc';
import {
  concernsThePassword,
  currentPasswordForWire,
  type PasswordChange,
  validatePasswordChange,
} from '../lib/password-change';

/**
 * Both the starting state and what a successful change returns to. Edits copy it and never alter
 * it.
 */
const EMPTY: PasswordChange = { currentPassword: '', newPassword: '', confirmPassword: '' };

export function PasswordSettings({ email }: { email: string | null | undefined }) {
  const { t } = useTranslation();
  const [values, setValues] = useState(EMPTY);
  // Keeps errors hidden until the first submit. After that they follow the typing, as `problem` is
  // worked out again on each render.
  const [wasSubmitted, setSubmitted] = useState(false);
  const problem = validatePasswordChange(values);
  const changing = useAction(() => toast.error(t('settings.profile.passwordChangeFailed')));
  const resetting = useAction(() => toast.error(t('settings.profile.error')));

  async function change(): Promise<void> {
    const reply = await ipc.auth.changePassword(
      currentPasswordForWire(values.currentPassword),
      values.newPassword,
    );
    // Success clears the passwords and the submitted mark together, or the emptied form could show
    // an error at once. A failure keeps what was typed. One that concerns the password shows the
    // reply's own text if there is any; others go to the general error toast as an `IpcError`.
    if (reply.success) {
      setValues(EMPTY);
      setSubmitted(false);
      toast.success(t('settings.profile.passwordChanged'));
    } else if (concernsThePassword(reply))
      toast.error(reply.error || t('settings.profile.passwordChangeFailed'));
    else showErrorToast(new IpcError(reply.error ?? '', reply));
  }

  // Takes the address as an argument because `email` may be missing; the button that calls this is
  // drawn only when there is one.
  async function sendResetMail(address: string): Promise<void> {
    const { success } = await ipc.auth.resetPassword(address);
    if (success) toast.success(t('settings.profile.resetSent', { address }));
    else toast.error(t('settings.profile.resetFailed'));
  }

  function submit(event: FormEvent<HTMLFormElement>): void {
    event.preventDefault();
    setSubmitted(true);
    // The form has `noValidate`, so the browser does not check it and this test alone holds back
    // the request.
    if (problem) focusRefused(event.currentTarget);
    else void changing.run(change);
  }

  // A mismatch is shown at the confirmation, any other problem at the new password. The current
  // password never shows one.
  const faulty =
    problem === 'settings.profile.passwordMismatch' ? 'confirmPassword' : 'newPassword';
  // `name` picks the value, the label and the `autoComplete` hint, which tells password managers
  // whether to fill in the old password or offer a new one.
  const field = (name: keyof PasswordChange) => (
    <Input
      type="password"
      autoComplete={name === 'currentPassword' ? 'current-password' : 'new-password'}
      label={t(`settings.profile.${name}`)}
      error={wasSubmitted && problem && name === faulty ? t(problem) : undefined}
      value={values[name]}
      onChange={({ target }) => setValues({ ...values, [name]: target.value })}
    />
  );

  return (
    <SettingsGroup title={t('settings.profile.password')}>
      <form noValidate onSubmit={submit} className="grid grid-cols-2 gap-4">
        <p className="col-span-full text-foreground-muted">{t('settings.profile.passwordHint')}</p>
        {field('currentPassword')}
        <div className="col-start-1">{field('newPassword')}</div>
        {field('confirmPassword')}
        <div className="col-span-full flex justify-end gap-2">
          {email && (
            <Button
              type="button"
              variant="ghost"
              loading={resetting.isBusy}
              onClick={() => resetting.run(() => sendResetMail(email))}
            >
              {t('settings.profile.sendReset')}
            </Button>
          )}
          <Button type="submit" variant="secondary" loading={changing.isBusy}>
            {t('settings.profile.changePassword')}
          </Button>
        </div>
      </form>
    </SettingsGroup>
  );
}
