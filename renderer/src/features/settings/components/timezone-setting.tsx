/*
 * Lets the user choose their own time zone and saves the choice at once, without a save button.
 * The shown zone is derived on each render from the running save, the stored profile or the
 * machine, in that order.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsRow } from '@/components/settings-group';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useMutation } from '@/lib/query/view-query';
import { dismissTimezone } from '@/lib/timezone-dismissal';
import { detectTimezone, getTimezoneOptions } from '@/lib/timezones';
import { writeOwnTimezone } from '@/lib/write-own-timezone';
import { useOwnProfile } from '../hooks/use-own-profile';
import { OWN_PROFILE_WRITES } from '../lib/own-profile';

export function TimezoneSetting() {
  const { t } = useTranslation();
  const save = useMutation({ scope: OWN_PROFILE_WRITES, mutationFn: writeOwnTimezone });
  // Uses `||` because a blank stored zone trims to empty text, which must also fall back to the
  // machine's zone.
  const stored = useOwnProfile()?.timezone?.trim() || detectTimezone();
  // The choice shows while it is being written; if the write fails, the stored zone returns.
  const zone = save.isPending ? save.variables : stored;
  const options = useMemo(() => getTimezoneOptions(zone), [zone]);

  function choose(timezone: string): void {
    // Picking the shown zone again neither writes nor dismisses anything.
    if (timezone === zone) return;
    // Or the window would offer at once to change it back to the machine's.
    dismissTimezone(detectTimezone());
    save.mutate(timezone);
  }

  return (
    <SettingsRow label={t('settings.timezone.label')} description={t('settings.timezone.hint')}>
      <div className="w-60">
        <SearchableSelect
          aria-label={t('settings.timezone.label')}
          value={zone}
          options={options}
          onChange={choose}
        />
      </div>
    </SettingsRow>
  );
}
