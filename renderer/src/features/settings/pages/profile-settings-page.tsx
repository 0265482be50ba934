import { useTranslation } from 'react-i18next';
import { PageHeader } from '@/components/ui/page-header';
import { Segments } from '@/components/ui/segments';
import { switchLanguage } from '@/i18n/language-sync';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { useThemeStore } from '@/stores/theme-store';
import { SignOutButton } from '../components/sign-out-button';

/** Who is signed in, how the windows look to them, and the way out. */
export function ProfileSettingsPage() {
  const { t, i18n } = useTranslation();
  const userId = useAuthStore((state) => state.userId) ?? '';
  const name = useLookupStore((state) => state.getDisplayName(userId));
  const { preference, setTheme } = useThemeStore();
  return (
    <div className="max-w-160 px-6">
      <PageHeader title={t('nav.profile')} subtitle={name} actions={<SignOutButton />} />
      <div className="mt-2 grid auto-rows-[44px] grid-cols-[1fr_auto] items-center">
        {t('settings.theme.label')}
        <Segments
          aria-label={t('settings.theme.label')}
          value={preference}
          onChange={setTheme}
          options={(['dark', 'light', 'system'] as const).map((value) => ({
            value,
            label: t(`settings.theme.${value}`),
          }))}
        />
        {t('settings.languageLabel')}
        <Segments
          aria-label={t('settings.languageLabel')}
          value={i18n.language === 'de' ? 'de' : 'en'}
          onChange={switchLanguage}
          options={[
            { value: 'de', label: 'Deutsch' },
            { value: 'en', label: 'English' },
          ]}
          className="justify-self-end"
        />
      </div>
    </div>
  );
}
