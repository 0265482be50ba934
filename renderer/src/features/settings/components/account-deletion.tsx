/*
 * Lets the signed-in user delete their account after a confirmation. The button only opens the
 * dialog; confirming runs `deleteAccount`, which reports the result in a toast and, on success,
 * closes the dialog and starts the delayed sign-out.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Button, ConfirmDialog } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { showErrorToast } from '@/lib/feedback';
import { formatCalendarDate } from '@/lib/format';
import { ipc } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';

const SIGN_OUT_DELAY_MS = 2000;

/** Leaves time to read the toast. Not tied to the page: the account is gone, even if its tab is. */
function signOutSoon(userId: string | undefined): void {
  setTimeout(() => {
    // The store is read when the timer fires, not when it is set. If another user has signed in
    // within those two seconds, the ids differ and that user stays signed in.
    if (useAuthStore.getState().userId === userId) ipc.auth.logout().catch(showErrorToast);
  }, SIGN_OUT_DELAY_MS);
}

export function AccountDeletion() {
  const { t } = useTranslation(undefined, { keyPrefix: 'settings.profile' });
  const userId = useAuthStore((state) => state.userId);
  const [isAsking, setAsking] = useState(false);
  const deleting = useAction(() => toast.error(t('deleteError')));

  async function deleteAccount(): Promise<void> {
    const reply = await ipc.auth.deleteMyAccount();
    // A refusal returns before the dialog is closed, so the user can try again or cancel. Nobody
    // is signed out either.
    if (!reply.success) return void toast.error(t('deleteFailed'));
    const date = formatCalendarDate(reply.hard_delete_at, t('thirtyDays'));
    toast.success(t('deleteScheduled', { date }));
    setAsking(false);
    // Passes the id from the render in which the user confirmed, which is the account just
    // deleted.
    signOutSoon(userId);
  }

  return (
    <SettingsGroup title={t('account')}>
      <SettingsRow label={t('deleteAccount')} description={t('deleteHint')}>
        <Button variant="secondary" onClick={() => setAsking(true)}>
          {t('deleteAccount')}
        </Button>
      </SettingsRow>
      <ConfirmDialog
        open={isAsking}
        variant="danger"
        title={t('deleteQuestion')}
        message={t('deleteHint')}
        confirmLabel={t('deleteAccount')}
        loading={deleting.isBusy}
        onConfirm={() => deleting.run(deleteAccount)}
        onCancel={() => setAsking(false)}
      />
    </SettingsGroup>
  );
}
