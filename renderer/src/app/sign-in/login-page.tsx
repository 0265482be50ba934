/*
 * Renders the sign-in form and holds what is typed into it; the requests and their outcome belong
 * to `useSignIn`. Submitting passes both entries to `signIn`, while the lower button passes just
 * the e-mail address to `resetPassword`. Messages about one field appear at that field, and those
 * about a whole attempt appear above the form, in a box whose minimum height keeps the fields from
 * jumping.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { ErrorState } from '@/components/ui/error-state';
import { Input } from '@/components/ui/input';
import { Brand, Centred } from '../boot-screens';
import { useSignIn } from './use-sign-in';

/** The sign-in form inside a window whose session has ended. */
export function LoginPage({ onSuccess }: { onSuccess: () => void }) {
  const { t } = useTranslation();
  // The entries live here and are not cleared after a refusal, so the user can correct one and try
  // again.
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const { fieldErrors, error, isBusy, isResetSent, signIn, resetPassword } = useSignIn(onSuccess);
  return (
    // When the server ends the session, this window closes as soon as that for the next sign-in is open.
    <Centred className="transition-opacity delay-1500 starting:opacity-0">
      <Brand />
      <form
        noValidate
        onSubmit={(event) => {
          // Otherwise the browser would submit the form itself and load the page anew. With
          // `noValidate` it also leaves the checking of the fields to `signIn`.
          event.preventDefault();
          // `signIn` turns a failed request into `error`, so its promise needs no handling here.
          void signIn(email, password);
        }}
        className="flex w-87.5 flex-col gap-3 text-left"
      >
        <div className="grid min-h-18 items-center">
          {error && <ErrorState variant="compact" message={error} />}
        </div>
        <Input
          type="email"
          autoComplete="username"
          autoFocus
          aria-label={t('auth.email')}
          placeholder={t('auth.email')}
          value={email}
          error={fieldErrors.email}
          onChange={(event) => setEmail(event.target.value)}
          className="h-10"
        />
        <Input
          type="password"
          autoComplete="current-password"
          aria-label={t('auth.password')}
          placeholder={t('auth.password')}
          value={password}
          error={fieldErrors.password}
          onChange={(event) => setPassword(event.target.value)}
          className="h-10"
        />
        <Button
          type="submit"
          loading={isBusy}
          className="h-10 border-accent bg-accent text-on-accent hover:bg-accent"
        >
          {t('auth.signIn')}
        </Button>
        <Button
          type="button"
          variant="ghost"
          onClick={() => resetPassword(email)}
          className="self-center font-normal underline underline-offset-4"
        >
          {t(isResetSent ? 'auth.resetEmailAgain' : 'auth.forgotPassword')}
        </Button>
      </form>
    </Centred>
  );
}
