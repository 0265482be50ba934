/*
 * Lists the staff notification switches, grouped under category headings. The data, the saving
 * state and the save function come from the caller's preferences hook; each row hands its new
 * position to savePref and is disabled while its own key is being saved. A row that is on can show
 * extra content below it, looked up by the same key.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import type { useStaffNotificationPrefs } from '../hooks/use-staff-notification-prefs';
import { groupCatalog, isSwitchable, UNKNOWN_CATEGORY_KEY } from '../lib/staff-prefs';
import { CatalogRow } from './switch-row';

interface StaffNotificationSectionsProps {
  /**
   * Taken from the hook's return type, so a change to the hook's result shows up here as a type
   * error.
   */
  prefs: ReturnType<typeof useStaffNotificationPrefs>;
  /** What is shown under a row that is on, by its pref key. */
  details: Readonly<Record<string, ReactNode>>;
}

export function StaffNotificationSections({ prefs, details }: StaffNotificationSectionsProps) {
  const { t } = useTranslation();
  const { data, error, isFetching, refetch, savingPrefKeys, savePref } = prefs;
  if (!data && !error) return <LoadingState />;
  // The error takes the screen just when there is no data. If a later fetch fails while older data
  // is held, the list stays in view.
  if (!data) {
    return (
      <ErrorState
        variant="compact"
        title={t('settings.notifications.catalogLoadFailed')}
        error={error}
        onRetry={refetch}
        retryDisabled={isFetching}
      />
    );
  }
  // A category without a translation is headed by its raw key; the group for unknown categories
  // has a text of its own.
  return groupCatalog(data.categories, data.catalog).map(({ key, entries }) => (
    <div key={key} className="pt-3">
      <h3 className="text-2xs text-foreground-muted">
        {key === UNKNOWN_CATEGORY_KEY
          ? t('settings.notifications.categoryUnknown')
          : t(`notifications.category.${key}`, { defaultValue: key })}
      </h3>
      {entries.map((entry) => (
        <div key={entry.key}>
          <CatalogRow
            entry={entry}
            remark={entry.is_company_override && t('settings.notifications.companyDefaultBadge')}
            checked={entry.current}
            disabled={savingPrefKeys.has(entry.pref_key)}
            onChange={(on) => void savePref(entry.pref_key, on)}
          />
          {isSwitchable(entry) && entry.current && details[entry.pref_key]}
        </div>
      ))}
    </div>
  ));
}
