import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { UIcon } from '@/components/ui/uicon';
import {
  countUnsentAnnotations,
  sendWaitingAnnotations,
} from '@/features/session-review/lib/account-annotations';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { droppedWriteText } from '@/lib/dropped-write';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';

const ANNOTATIONS_LIMIT_MS = 8_000;

/** Saves and sends what it can; returns what a sign-out would still lose, and what was refused. */
async function prepareSignOut() {
  const { total, refused = [] } = unwrap(await ipc.auth.prepareLogout());
  const account = useAuthStore.getState().userId ?? '';
  await sendWaitingAnnotations(account, AbortSignal.timeout(ANNOTATIONS_LIMIT_MS));
  const unsent = total + countUnsentAnnotations(account).total;
  const texts = new Set(refused.map((letter) => droppedWriteText(letter)));
  return { success: true, data: { unsent, refused: [...texts] } } as const;
}

/** Signs out, and asks first when that would lose changes, or the notice that some are lost. */
export function SignOutButton() {
  const { t } = useTranslation();
  // A refusal may mean that more is unsent by now than was asked about.
  const signOut = useIpcMutation(ipc.auth.logout, { onError: () => prepare.reset() });
  // The editors are saved and the outbox is sent first; only what is left then would be lost.
  const prepare = useIpcMutation(prepareSignOut, {
    onSuccess: ({ unsent, refused }) => {
      if (unsent === 0 && refused.length === 0) signOut.mutate();
    },
  });
  const { unsent = 0, refused = [] } = prepare.data ?? {};
  const losses = unsent > 0 ? [t('auth.signOutLoses', { count: unsent }), ...refused] : refused;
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
        open={losses.length > 0}
        title={t('auth.signOutQuestion')}
        message={losses.map((loss) => (
          <span key={loss} className="block">
            {loss}
          </span>
        ))}
        confirmLabel={t('auth.signOut')}
        loading={signOut.isPending}
        onConfirm={() => signOut.mutate()}
        onCancel={prepare.reset}
      />
    </>
  );
}
