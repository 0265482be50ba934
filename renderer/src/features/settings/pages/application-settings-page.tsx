/*
 * Shows one of three settings sections in a common page frame, chosen by the section it is given.
 */
import { useTranslation } from 'react-i18next';
import type { SettingsPageProps } from '@/features/contribution';
import { AppearanceSettings } from '../components/appearance-settings';
import { LanguageSettings } from '../components/language-settings';
import { SettingsPage } from '../components/settings-page';
import { SyncSettings } from '../components/sync-settings';

const SECTIONS = { appearance: AppearanceSettings, language: LanguageSettings, sync: SyncSettings };

export function ApplicationSettingsPage({ section }: SettingsPageProps) {
  const { t } = useTranslation();
  // The units are part of the language section. Any name not handled here ends at appearance, so
  // the lookup in SECTIONS cannot miss.
  const wanted = section === 'units' ? 'language' : section;
  const name = wanted === 'language' || wanted === 'sync' ? wanted : 'appearance';
  const Section = SECTIONS[name];
  return (
    <SettingsPage
      section={name}
      title={t(`settings.sidebar.${name}`)}
      subtitle={t(`settings.navigation.descriptions.${name}`)}
    >
      <Section />
    </SettingsPage>
  );
}
