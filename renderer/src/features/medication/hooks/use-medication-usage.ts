import { useOncePerMount } from '@/hooks/use-once-per-mount';
import { trackUsage } from '@/lib/usage/reporting';

/** Reports each kind of use once, and never what was searched for or mapped. */
export function useMedicationUsage() {
  const once = useOncePerMount();
  return (op: 'search' | 'add' | 'chart') =>
    once(op, () => trackUsage('medication_panel_used', { op }));
}
