import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { UIcon } from '@/components/ui/uicon';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc } from '@/lib/ipc';

/** Signs out, and asks first when that would lose changes. */
export function SignOutButton() {
  const { t } = useTranslation();
  const signOut = useIpcMutation(ipc.auth.logout);
  // The editors are saved and the outbox is sent first; only what is left then would be lost.
  const prepare = useIpcMutation(ipc.auth.prepareLogout, {
    onSuccess: ({ total }) => {
      if (total === 0) signOut.mutate();
    },
  });
  const unsent = prepare.data?.total ?? 0;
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
