import { useErholung } from '@/features/insights/hooks/use-pack-reads';
import { SleepPerformanceRows } from './sleep-performance-rows';

/** An extra of the sleep page: while it loads or after a failure, it is simply absent. */
export function ClientSleepPerformanceRows({ clientId }: { clientId: string }) {
  const { data, error } = useErholung(clientId);
  return data?.sleep && !error ? <SleepPerformanceRows block={data.sleep} /> : null;
}
