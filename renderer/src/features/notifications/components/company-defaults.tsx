/*
 * Edits a company's notification preset as local changes laid over the stored values. What is
 * compared and sent are the deviations from the system defaults, not the full set of switches. The
 * button and the closing of the window share one save path, which refetches first and clears the
 * edits only on success.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { useCompanyNotificationDefaults } from '../hooks/use-company-notification-defaults';
import {
  companyDeviations,
  initialCompanyValues,
  type Switches,
  sameDeviations,
} from '../lib/staff-prefs';
import { CatalogRow } from './switch-row';

/** Saved as a whole, since it applies to everybody who joins later. */
export function CompanyDefaults() {
  const { t } = useTranslation();
  const { data, error, isFetching, refetch, isSaving, save } = useCompanyNotificationDefaults();
  // Holds only what was touched here, so a refetch can update the other switches.
  const [edits, setEdits] = useState<Switches>({});
  const system = data?.system_defaults ?? {};
  const stored = data ? initialCompanyValues(data) : {};
  const values = { ...stored, ...edits };
  const deviations = companyDeviations(values, system);
  // Compares results, not edits: a switch turned off and on again leaves the same deviations as
  // before and isn't dirty.
  const isDirty = !sameDeviations(deviations, companyDeviations(stored, system));

  /** A colleague's switches aren't announced, and the whole preset is replaced. */
  async function saveEdits(): Promise<boolean> {
    const { data: latest } = await refetch();
    // With nothing to lay the edits on, nothing is sent and they are kept.
    if (!latest) return false;
    const edited = { ...initialCompanyValues(latest), ...edits };
    const isSaved = await save(companyDeviations(edited, latest.system_defaults));
    if (isSaved) setEdits({});
    return isSaved;
  }
  useWindowCloseSave(
    () => isDirty,
    async () => {
      // `saveEdits` reports failure as false, which becomes an error with a readable text here.
      if (!(await saveEdits())) throw new Error(t('settings.notifications.saveFailed'));
    },
    {
      getDraft: () => JSON.stringify(values, null, 2),
      discard() {
        setEdits({});
        return true;
      },
    },
  );

  if (!data && !error) return <LoadingState />;
  if (!data) {
    return (
      <ErrorState
        variant="compact"
        title={t('settings.notifications.companyDefaultsLoadFailed')}
        error={error}
        onRetry={refetch}
        retryDisabled={isFetching}
      />
    );
  }
  // Reset only fills the edits with the system defaults, which removes those deviations on screen;
  // nothing is stored before Save.
  return (
    <>
      {data.catalog.map((entry) => (
        <CatalogRow
          key={entry.key}
          entry={entry}
          remark={entry.pref_key in deviations && t('settings.notifications.companyDeviates')}
          checked={values[entry.pref_key] ?? false}
          disabled={isSaving}
          onChange={(on) => setEdits({ ...edits, [entry.pref_key]: on })}
        />
      ))}
      <div className="flex justify-end gap-3 pt-3">
        <Button
          variant="ghost"
          disabled={isSaving || Object.keys(deviations).length === 0}
          onClick={() => setEdits(system)}
        >
          {t('settings.notifications.companyDefaultsReset')}
        </Button>
        <Button variant="primary" disabled={!isDirty} loading={isSaving} onClick={saveEdits}>
          {t('common.save')}
        </Button>
      </div>
    </>
  );
}
