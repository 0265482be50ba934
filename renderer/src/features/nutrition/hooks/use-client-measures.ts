import { useLatestEntries } from '@/features/metrics/hooks/use-client-progress-history';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityDetail } from '@/hooks/use-entity';
import type { Id } from '@/lib/query/keys/key';
import { type CalcInput, measuresOf } from '../lib/calorie-calculator';

/** What the calculator asks of a client; nothing in a template. */
export function useClientMeasures(clientId: Id): Partial<CalcInput> {
  const { today } = useClientDay(clientId);
  const { data: profile } = useEntityDetail('profiles', clientId);
  const { byKey } = useLatestEntries(clientId ?? '', ['body_weight', 'body_fat_pct']);
  if (!clientId) return {};
  const latest = (key: string) => byKey.get(key)?.value_number;
  return measuresOf(
    { ...profile, weight_kg: latest('body_weight') ?? profile?.weight_kg },
    latest('body_fat_pct'),
    today,
  );
}
