/*
 * Lets the user choose a dark, light or system theme, reading and writing the choice through the
 * theme store.
 */
import { useTranslation } from 'react-i18next';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Segments } from '@/components/ui/segments';
import { useThemeStore } from '@/stores/theme-store';

export function AppearanceSettings() {
  const { t } = useTranslation(undefined, { keyPrefix: 'settings.theme' });
  const { preference, setTheme } = useThemeStore();
  // Each option's value is also its translation key under `settings.theme`, so a new value needs a
  // text of the same name.
  return (
    <SettingsGroup title={t('group')}>
      <SettingsRow label={t('label')} description={t('hint')}>
        <Segments
          aria-label={t('label')}
          value={preference}
          onChange={setTheme}
          options={(['dark', 'light', 'system'] as const).map((value) => ({
            value,
            label: t(value),
          }))}
        />
      </SettingsRow>
    </SettingsGroup>
  );
}
