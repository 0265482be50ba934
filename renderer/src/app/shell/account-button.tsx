/*
 * Draws the user's avatar as a button whose menu switches the language or signs out. Signing out
 * takes two steps: `prepare` reports how many entries are still unsent, and with none left the
 * logout follows at once. Otherwise a dialog asks first, and its confirmation starts the logout.
 * Whether that dialog is open follows from the result `prepare` holds, so cancelling means
 * resetting that mutation.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Avatar } from '@/components/ui/avatar';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { ContextMenu } from '@/components/ui/context-menu';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { switchLanguage } from '@/i18n/language-sync';
import { ipc } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { displayNameOf, useLookupStore } from '@/stores/lookup-store';

/** The signed-in user, with what they can change about their session. */
export function AccountButton() {
  const { t, i18n } = useTranslation();
  const userId = useAuthStore((state) => state.userId) ?? '';
  const profile = useLookupStore((state) => state.profiles.get(userId));
  const name = displayNameOf(profile) ?? t('common.unknownPerson');
  // Where the menu opens, in coordinates of the viewport, or null while it is closed.
  const [menuAt, setMenuAt] = useState<{ x: number; y: number } | null>(null);

  const signOut = useIpcMutation(ipc.auth.logout);
  // The editors are saved and the outbox is sent first; only what is left then would be lost.
  const prepare = useIpcMutation(ipc.auth.prepareLogout, {
    // A total of 0 signs out without a question. With 3, nothing happens here, but `unsent`
    // becomes 3 and opens the dialog.
    onSuccess: ({ total }) => {
      if (total === 0) signOut.mutate();
    },
  });
  const unsent = prepare.data?.total ?? 0;

  return (
    <>
      <button
        type="button"
        title={name}
        aria-label={t('shell.userProfile', { name })}
        aria-haspopup="menu"
        disabled={prepare.isPending || signOut.isPending}
        onClick={({ currentTarget }) => {
          const { right, bottom } = currentTarget.getBoundingClientRect();
          // Just right of the avatar, at its lower edge: a button ending at 60 and 700 puts the
          // menu at 68 and 700.
          setMenuAt({ x: right + 8, y: bottom });
        }}
        className="mt-2 rounded-full disabled:opacity-50"
      >
        <Avatar src={profile?.avatar_url} name={name} size="sm" />
      </button>
      {menuAt && (
        <ContextMenu
          at={menuAt}
          aria-label={name}
          onClose={() => setMenuAt(null)}
          groups={[
            [
              {
                label: t('shell.switchLanguage'),
                icon: 'language',
                // Any language but exactly `de` switches to German.
                onSelect: () => switchLanguage(i18n.language === 'de' ? 'en' : 'de'),
              },
            ],
            [{ label: t('auth.signOut'), icon: 'logout', onSelect: () => prepare.mutate() }],
          ]}
        />
      )}
      <ConfirmDialog
        open={unsent > 0}
        title={t('shell.signOutQuestion')}
        message={t('shell.signOutLoses', { count: unsent })}
        confirmLabel={t('auth.signOut')}
        loading={signOut.isPending}
        onConfirm={() => signOut.mutate()}
        onCancel={prepare.reset}
      />
    </>
  );
}
