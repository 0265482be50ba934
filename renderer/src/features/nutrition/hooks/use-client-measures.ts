/*
 * Gathers a client's body measures from the profile and the latest metric entries for the calorie
 * calculator.
 */
import { useBodyAccess } from '@/features/metrics/hooks/use-body-access';
import { useLatestEntries } from '@/features/metrics/hooks/use-client-progress-history';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityDetail } from '@/hooks/use-entity';
import { formatDate } from '@/lib/format';
import type { Id } from '@/lib/query/keys/key';
import { type CalcMeasure, measuresOf } from '../lib/calorie-calculator';

/** What the calculator asks of a client, and when it was measured; nothing in a template. */
export function useClientMeasures(clientId: Id) {
  const { today, timezone } = useClientDay(clientId);
  const { data } = useEntityDetail('profiles', clientId);
  const isShared = useBodyAccess(clientId ?? '') === 'granted';
  // Anything but a granted access, including one not yet settled, blanks height and weight. The
  // date of birth stays, so the age can still be worked out.
  const profile = isShared ? data : { ...data, height_cm: null, weight_kg: null };
  const { byKey } = useLatestEntries(clientId ?? '', ['body_weight', 'body_fat_pct']);
  const [weight, bodyFat] = [byKey.get('body_weight'), byKey.get('body_fat_pct')];
  // A measured weight beats the profile's: 82 from an entry replaces 80. It must follow the
  // spread, or the profile would overwrite it.
  const known = { ...profile, weight_kg: weight?.value_number ?? profile?.weight_kg };
  // Covers only the measures read from entries, with the day taken in the client's time zone.
  const dates: Partial<Record<CalcMeasure, string>> = {
    weightKg: formatDate(weight?.measured_at, '', timezone),
    bodyFat: formatDate(bodyFat?.measured_at, '', timezone),
  };
  return { measures: clientId ? measuresOf(known, bodyFat?.value_number, today) : {}, dates };
}
