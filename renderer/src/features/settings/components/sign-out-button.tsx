import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { UIcon } from '@/components/ui/uicon';
import {
  countWaitingAnnotations,
  sendWaitingAnnotations,
} from '@/features/session-review/lib/account-annotations';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';

const ANNOTATIONS_LIMIT_MS = 8_000;

/** Saves and sends what it can; returns how many changes a sign-out would still lose. */
async function prepareSignOut() {
  const { total } = unwrap(await ipc.auth.prepareLogout());
  const account = useAuthStore.getState().userId ?? '';
  await sendWaitingAnnotations(account, AbortSignal.timeout(ANNOTATIONS_LIMIT_MS));
  return { success: true, data: total + countWaitingAnnotations(account) } as const;
}

/** Signs out, and asks first when that would lose changes. */
export function SignOutButton() {
  const { t } = useTranslation();
  const signOut = useIpcMutation(ipc.auth.logout);
  // The editors are saved and the outbox is sent first; only what is left then would be lost.
  const prepare = useIpcMutation(prepareSignOut, {
    onSuccess: (unsent) => {
      if (unsent === 0) signOut.mutate();
    },
  });
  const unsent = prepare.data ?? 0;
  return (
    <>
      <Button
        variant="secondary"
        loading={prepare.isPending || signOut.isPending}
        onClick={() => prepare.mutate()}
      >
        <UIcon name="logout" size={14} />
        {t('auth.signOut')}
      </Button>
      <ConfirmDialog
        open={unsent > 0}
        title={t('auth.signOutQuestion')}
        message={t('auth.signOutLoses', { count: unsent })}
        confirmLabel={t('auth.signOut')}
        loading={signOut.isPending}
        onConfirm={() => signOut.mutate()}
        onCancel={prepare.reset}
      />
    </>
  );
}
