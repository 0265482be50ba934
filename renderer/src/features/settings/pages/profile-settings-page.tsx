/*
 * Puts together the profile page: the form for the user's own details, then password, online
 * status, legal texts and account deletion, with the sign-out button in the header. The profile
 * may be absent, and then a loading state or an error with a retry takes the place of the form
 * while the other sections stay usable.
 */
import { displayNameOf } from '@shared/people/display-name';
import { Fragment } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { LegalCenter } from '@/features/legal/components/legal-center';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { AccountDeletion } from '../components/account-deletion';
import { PasswordSettings } from '../components/password-settings';
import { PresencePrivacySetting } from '../components/presence-privacy-setting';
import { ProfileForm } from '../components/profile-form';
import { SettingsPage } from '../components/settings-page';
import { SignOutButton } from '../components/sign-out-button';
import { useOwnProfile } from '../hooks/use-own-profile';

export function ProfileSettingsPage() {
  const { t } = useTranslation();
  const { userId, companyId } = useAuthStore();
  const profile = useOwnProfile();
  // The key below joins user and company, so a change of either mounts the sections anew and no
  // draft typed under one account is carried into the next.
  return (
    <SettingsPage
      section="profile"
      title={t('settings.sidebar.profile')}
      subtitle={displayNameOf(profile)}
      actions={<SignOutButton />}
    >
      <Fragment key={`${userId} ${companyId}`}>
        {profile ? (
          <ProfileForm profile={profile} />
        ) : (
          <MissingProfile companyId={companyId ?? ''} />
        )}
        <PasswordSettings email={profile?.email} />
        <PresencePrivacySetting />
        <LegalCenter />
        <AccountDeletion />
      </Fragment>
    </SettingsPage>
  );
}

function MissingProfile({ companyId }: { companyId: string }) {
  const { t } = useTranslation();
  const { isHydrating, hydrate } = useLookupStore();
  // While the lookup data is loading, an absent profile is not yet a failure. Once loading has
  // ended without one, the error offers to load the company's data again.
  if (isHydrating) return <LoadingState />;
  return (
    <ErrorState message={t('settings.profile.loadFailed')} onRetry={() => hydrate(companyId)} />
  );
}
