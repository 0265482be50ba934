/*
 * Groups the settings for language, units, time zone and foods. They are stored in different ways:
 * the language goes over IPC, the food market into the settings store, and the units and the
 * switch for unverified foods through `saveOwnProfile`. Those last two show the user's choice
 * while it is being saved.
 */
import { useTranslation } from 'react-i18next';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Select, Switch } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import { useUnitSystem } from '@/hooks/use-unit-system';
import type { UnitSystem } from '@/lib/format';
import { ipc } from '@/lib/ipc';
import { useMutation } from '@/lib/query/view-query';
import {
  FOOD_MARKET_COUNTRIES,
  FOOD_MARKET_LABEL_KEYS,
  useSettingsStore,
} from '@/stores/settings-store';
import { OWN_PROFILE_WRITES, saveOwnProfile } from '../lib/own-profile';
import { TimezoneSetting } from './timezone-setting';

/**
 * Each language is named in itself and not translated, so users can find theirs whatever language
 * is active.
 */
const LANGUAGES = [
  { value: 'de', label: 'Deutsch' },
  { value: 'en', label: 'English' },
] as const;

export function LanguageSettings() {
  const { t, i18n } = useTranslation();
  const unitSystem = useUnitSystem();
  const { foodMarketCountry, showUnverifiedFoods, updateSettings } = useSettingsStore();
  // Shares its scope with the other profile write below. TanStack Query runs mutations of one
  // scope in turn, so two quick changes do not overlap.
  const units = useMutation({
    scope: OWN_PROFILE_WRITES,
    // Sends just the changed field, so that this write does not carry an old value of the other
    // setting.
    mutationFn: (unit_system: UnitSystem) => saveOwnProfile({ unit_system }),
  });
  const unverified = useMutation({
    scope: OWN_PROFILE_WRITES,
    // `isOn` may be false, which is why the switch checks `isPending` and not whether `variables`
    // is set.
    mutationFn: (isOn: boolean) => saveOwnProfile({ show_unverified_foods: isOn }),
  });

  // While a write is pending its `variables` are shown, afterwards the stored value again. With
  // metric stored, a click on imperial shows at once; if saving fails, the control returns to
  // metric. The language control selects German for exactly `de` and English for anything else.
  return (
    <>
      <SettingsGroup title={t('settings.display')}>
        <SettingsRow label={t('settings.languageLabel')}>
          <Segments
            aria-label={t('settings.languageLabel')}
            value={i18n.language === 'de' ? 'de' : 'en'}
            onChange={ipc.language.set}
            options={LANGUAGES}
          />
        </SettingsRow>
        <SettingsRow label={t('settings.units.label')} description={t('settings.units.hint')}>
          <Segments
            aria-label={t('settings.units.label')}
            value={units.isPending ? units.variables : unitSystem}
            onChange={(system) => units.mutate(system)}
            options={(['metric', 'imperial'] as const).map((value) => ({
              value,
              label: t(`settings.units.${value}`),
            }))}
          />
        </SettingsRow>
        <TimezoneSetting />
      </SettingsGroup>
      <SettingsGroup title={t('settings.foods.title')}>
        <SettingsRow
          label={t('settings.foods.market')}
          description={t('settings.foods.marketHint')}
        >
          <div className="w-48">
            <Select
              aria-label={t('settings.foods.market')}
              value={foodMarketCountry}
              options={FOOD_MARKET_COUNTRIES.map((value) => ({
                value,
                label: t(FOOD_MARKET_LABEL_KEYS[value]),
              }))}
              onChange={({ target }) => updateSettings({ foodMarketCountry: target.value })}
            />
          </div>
        </SettingsRow>
        <SettingsRow
          label={t('settings.foods.unverified')}
          description={t('settings.foods.unverifiedHint')}
        >
          <Switch
            aria-label={t('settings.foods.unverified')}
            checked={unverified.isPending ? unverified.variables : showUnverifiedFoods}
            onCheckedChange={(isOn) => unverified.mutate(isOn)}
          />
        </SettingsRow>
      </SettingsGroup>
    </>
  );
}
