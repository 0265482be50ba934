import type { UsageFlowName } from '@shared/usage/catalogue';
import type { UsageScreen } from '@shared/usage/screens';
import { useCallback, useEffect, useRef } from 'react';
import { useCompanyId } from '@/hooks/use-company-id';
import { beginUsageFlow, type FlowStartProps, type UsageFlowHandle } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';

/**
 * Ties a flow to a dialog or form: opening begins an attempt, and closing abandons it. Returns a
 * getter, since a failed attempt is followed by a new one: `flow().complete()`.
 */
export function useUsageFlow<Name extends UsageFlowName>(
  name: Name,
  open: boolean,
  props?: FlowStartProps<Name>,
  screen?: UsageScreen,
): () => UsageFlowHandle {
  const userId = useAuthStore((state) => state.userId);
  const companyId = useCompanyId();
  const attempt = useRef<UsageFlowHandle>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: props count by value, and an attempt belongs to one account
  const current = useCallback(() => {
    if (!attempt.current || attempt.current.finished) {
      attempt.current = beginUsageFlow(name, props, screen);
    }
    return attempt.current;
  }, [name, JSON.stringify(props), screen, userId, companyId]);

  useEffect(() => {
    if (open) current();
    return () => attempt.current?.abandon();
  }, [open, current]);
  return current;
}
