/*
 * Shows a client's thresholds as labelled facts and below them the zones that follow from them.
 * Facts and zones come from one hrThresholdSummary call on the profile, so they can't drift apart.
 */
import type { Profile } from '@shared/people/person';
import { useTranslation } from 'react-i18next';
import { Fact, FactGroup } from '@/components/fact-group';
import { enumLabel } from '@/lib/enum-label';
import { formatCalendarDate } from '@/lib/format';
import { formatPaceSPerKm, hrThresholdSummary } from '../lib/hr-thresholds';

/** Read-only: the thresholds are the client's to set. */
export function ClientHrThresholds({ profile }: { profile: Profile }) {
  // Without the key prefix, because enumLabel looks up its own group, thresholdSource, outside the
  // words of this section.
  const { t: translate } = useTranslation();
  const { t } = useTranslation(undefined, { keyPrefix: 'clients.information.thresholds' });
  // The field of an entry doubles as its translation key, so a new kind of threshold needs a word
  // under the prefix. A zone may lack one bound: without lower it reads as "up to", without upper
  // as "from".
  const {
    entries,
    zones: { model, zones },
  } = hrThresholdSummary(profile);
  // A missing source or date becomes an empty string and is filtered out before the join, so no
  // stray dot remains.
  return (
    <FactGroup title={t('section')}>
      {entries.map(({ field, value, source, setAt }) => (
        <Fact key={field} label={t(field)}>
          {field === 'threshold_pace_s_per_km'
            ? t('valuePace', { value: formatPaceSPerKm(value) })
            : t('valueBpm', { value })}
          <span className="block text-2xs text-foreground-subtle">
            {[
              enumLabel(translate, 'thresholdSource', source, source ?? ''),
              formatCalendarDate(setAt, ''),
            ]
              .filter(Boolean)
              .join(' · ')}
          </span>
        </Fact>
      ))}
      <div className="col-span-full">
        <p className="text-foreground-muted">
          {model === 'none'
            ? t(entries.length > 0 ? 'zonesNone' : 'empty')
            : t('zonesFrom', { model: t(model) })}
        </p>
        {zones.map(({ zone, lower, upper }) => (
          <p key={zone} className="figures flex h-6 items-center">
            <span className="w-20 text-foreground-muted">{t('zone', { zone })}</span>
            {t(lower === undefined ? 'rangeUpTo' : upper === undefined ? 'rangeFrom' : 'range', {
              lower,
              upper,
            })}
          </p>
        ))}
      </div>
    </FactGroup>
  );
}
