/*
 * Holds the search text and derives the matching settings destinations from it on each render.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAuthStore } from '@/stores/auth-store';
import { matchingSettingsDestinations, SETTINGS_GROUPS } from '../lib/settings-destinations';

/** The props of a search field, and the groups of destinations that match it. */
export function useSettingsSearch() {
  const { t } = useTranslation();
  const [value, onChange] = useState('');
  // Reads the whole auth store, so the matches are worked out again when the account changes.
  const matches = matchingSettingsDestinations(value, t, useAuthStore());
  // Groups keep their fixed order, and one without a match is dropped. An empty list therefore
  // means that nothing was found, which the sidebar relies on.
  const groups = SETTINGS_GROUPS.map((id) => ({
    id,
    heading: t(`settings.navigation.groups.${id}`),
    destinations: matches.filter(({ group }) => group === id),
  })).filter(({ destinations }) => destinations.length > 0);
  return {
    search: { value, onChange, placeholder: t('settings.navigation.searchPlaceholder') },
    groups,
  };
}
