import { SleepPerformanceRows } from '@/features/metrics/components/sleep-rows/sleep-performance-rows';
import { useErholung } from '../hooks/use-pack-reads';

/** An extra of the sleep page: while it loads or after a failure, it is simply absent. */
export function ClientSleepPerformanceRows({ clientId }: { clientId: string }) {
  const { data, error } = useErholung(clientId);
  return data?.sleep && !error ? <SleepPerformanceRows block={data.sleep} /> : null;
}
